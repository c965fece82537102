interface KnownField {
  readonly key: string;
  /** Answers a value that it can read unchanged. */
  readonly read: (value: unknown) => unknown;
  /** A record without it needs mending. */
  readonly isDue: boolean;
  /** Every value of this type can be read. */
  readonly type?: string | undefined;
}

/** What has been read of a field that can't be taken as it is; nothing where one is missing. */
interface Fault {
  readonly key?: string;
  readonly found?: unknown;
}

/**
 * Tells what keeps a record from being taken as it is: for nearly all, nothing does. So this comes before any other look at
 * them, and is made to cost little where thousands arrive at once: it goes through the fields that are there instead of all
 * that there may be, and expects them in the order of the record before.
 */
export function faultFinder(
  fields: readonly KnownField[],
): (record: Readonly<Record<string, unknown>>) => Fault | undefined {
  const known = new Map(fields.map((field) => [field.key, field]));
  const countDue = fields.filter(({ isDue }) => isDue).length;
  const keys: string[] = [];
  const order: (KnownField | undefined)[] = [];
  return (record) => {
    let due = countDue;
    let place = 0;
    for (const key in record) {
      if (keys[place] !== key) {
        keys[place] = key;
        order[place] = known.get(key);
      }
      const field = order[place++];
      if (!field) continue;
      const value = record[key];
      if (typeof value !== field.type) {
        const found = field.read(value);
        if (found !== value) return { key, found };
      }
      if (field.isDue && value !== undefined) due--;
    }
    return due === 0 ? undefined : {};
  };
}
