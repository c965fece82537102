interface KnownField {
  readonly key: string;
  /** Answers a value that it can read unchanged. */
  readonly read: (value: unknown) => unknown;
  /** A record without it needs mending. */
  readonly isDue: boolean;
  /** Every value of this type can be read. */
  readonly type?: string | undefined;
}

/**
 * Tells whether a record can be taken as it is. Nearly all can, so this comes before any other look at them, and is made to
 * cost little where thousands arrive at once: it goes through the fields that are there instead of all that there may be,
 * and expects them in the order of the record before.
 */
export function soundnessTest(
  fields: readonly KnownField[],
): (record: Readonly<Record<string, unknown>>) => boolean {
  const known = new Map(fields.map((field) => [field.key, field]));
  const countDue = fields.filter(({ isDue }) => isDue).length;
  const order: KnownField[] = [];
  return (record) => {
    let due = countDue;
    let place = 0;
    for (const key in record) {
      let field = order[place];
      if (field?.key !== key) field = order[place] = known.get(key) ?? unknownField(key);
      place++;
      const value = record[key];
      if (typeof value !== field.type && field.read(value) !== value) return false;
      if (field.isDue && value !== undefined) due--;
    }
    return due === 0;
  };
}

const unknownField = (key: string): KnownField => ({ key, read: (value) => value, isDue: false });
