import { isRecord } from "./is-record";

// What a reader mends looks other than it came. Here is remembered what came, so that nothing gets lost which can't be
// shown: another version may read it, and the service that sent it wants it back.

const answers = new WeakMap<object, object>();

/** Notes what a mended record or list was read from, and answers whichever there is. */
export function remember(mended: object | undefined, answer: object): object {
  if (mended) answers.set(mended, answer);
  return mended ?? answer;
}

/** A record or list as it came, to be kept on this machine. Its fields may be of any type. */
export function asAnswered<T extends object>(read: T): T {
  return (answers.get(read) as T | undefined) ?? read;
}

/** Tells whether a list lacks entries that can't be read. */
export function hidesEntries(list: readonly unknown[]): boolean {
  return asAnswered(list).length > list.length;
}

/**
 * A record or list to be sent back: with all that couldn't be read, but for null, which stands for nothing and isn't always
 * welcome.
 */
export function withHidden<T>(read: T): T {
  const answer = typeof read === "object" && read !== null ? answers.get(read) : undefined;
  if (!answer) return read;
  if (Array.isArray(read)) return listWithHidden(read, read) as T;
  const fields = read as Readonly<Record<string, unknown>>;
  const back = Object.entries(answer).map(([key, value]: [string, unknown]) => {
    const isRead = value === null || typeof fields[key] === "object";
    return [key, isRead ? withHidden(fields[key]) : value];
  });
  return Object.fromEntries(back) as T;
}

/** The same for a list that the user has made of a former one. */
export function listWithHidden<T>(list: readonly T[], former: readonly T[]): T[] {
  const answer = answers.get(former) as readonly T[] | undefined;
  const hidden = answer?.filter((entry) => entry !== null && !former.some(cameFrom(entry))) ?? [];
  return [...list.map(withHidden), ...hidden];
}

/** A list that the user has made of a former one, and that is sent later: `withHidden` then finds what that one hides. */
export function keepHidden<T>(list: readonly T[], former: readonly T[]): readonly T[] {
  return hidesEntries(former) ? (remember([...list], listWithHidden(list, former)) as T[]) : list;
}

const cameFrom = (answer: unknown) => (read: unknown) =>
  read === answer || (isRecord(read) && answers.get(read) === answer);
