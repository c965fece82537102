import { deepEqual } from "./equality";

// What a reader mends looks other than it came. Here is remembered what came, so that nothing gets lost which can't be
// shown: another version may read it, and the service that sent it wants it back.

const answers = new WeakMap<object, object>();
/** What couldn't be read of lists. */
const hidden = new WeakMap<readonly unknown[], readonly unknown[]>();

/** Notes what a record or list was read from. */
export function remember(read: object, answer: object): void {
  answers.set(read, answer);
}

/** Notes which entries a list lacks. */
export function hideEntries(list: readonly unknown[], entries: readonly unknown[]): void {
  hidden.set(list, entries);
}

/** A record or list as it came, to be kept on this machine. Its fields may be of any type. */
export function asAnswered<T extends object>(read: T): T {
  return (answers.get(read) as T | undefined) ?? read;
}

/** With how many entries a list came: a page that is full may show fewer. */
export function answeredLength(list: readonly unknown[]): number {
  return list.length + (hidden.get(list)?.length ?? 0);
}

/** Tells whether a list lacks entries that can't be read. */
export function hidesEntries(list: readonly unknown[]): boolean {
  return hidden.has(list);
}

/**
 * A record or list to be sent back: with all that couldn't be read, but for null, which stands for nothing and isn't always
 * welcome.
 */
export function withHidden<T>(read: T): T {
  if (Array.isArray(read)) return listWithHidden(read, read) as T;
  const answer = typeof read === "object" && read !== null ? answers.get(read) : undefined;
  if (!answer) return read;
  const fields = read as Readonly<Record<string, unknown>>;
  const back = Object.entries(answer).map(([key, value]: [string, unknown]) => {
    const isRead = value === null || typeof fields[key] === "object";
    return [key, isRead ? withHidden(fields[key]) : value];
  });
  return Object.fromEntries(back) as T;
}

/** The same for a record that was made of a former one: what was left alone goes as it came. */
export function recordWithHidden<T extends object>(record: T, former: T): T {
  const [changed, before] = [record, former].map((each) => new Map<string, unknown>(Object.entries(each)));
  const back = new Map(Object.entries(withHidden(former)));
  for (const key of new Set([...before!.keys(), ...changed!.keys()])) {
    const [value, was] = [changed!.get(key), before!.get(key)];
    if (deepEqual(value, was) && back.get(key) !== undefined) continue;
    back.set(key, Array.isArray(value) && Array.isArray(was) ? listWithHidden(value, was) : value);
  }
  return Object.fromEntries(back) as T;
}

/** The same for a list that the user has made of a former one. */
function listWithHidden<T>(list: readonly T[], former: readonly T[]): T[] {
  const entries = (hidden.get(former) ?? []) as readonly T[];
  return [...list.map(withHidden), ...entries.filter((entry) => entry !== null)];
}

/** A list that was made of a former one, and hides what that one hides. */
export function keepHidden<T>(list: readonly T[], former: readonly unknown[]): T[] {
  const kept = [...list];
  const entries = hidden.get(former);
  if (entries) hideEntries(kept, entries);
  return kept;
}
