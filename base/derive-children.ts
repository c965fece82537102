import { derive, type Readable, untracked } from "./cell";
import { sameItems } from "./equality";

/** Makes one child for each key, and answers the same one for as long as its key stays. */
export function deriveChildren<K, T extends object>(
  keysOf: () => Iterable<K>,
  make: (key: K) => T,
): Readable<readonly T[]> {
  let children = new Map<K, T>();
  return derive(() => {
    const keys = [...keysOf()];
    children = new Map(keys.map((key) => [key, children.get(key) ?? untracked(() => make(key))]));
    return [...children.values()];
  }, sameItems);
}
