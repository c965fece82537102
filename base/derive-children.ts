import { derive, type Readable, untracked } from "./cell";
import { sameItems } from "./equality";
import type { Disposable } from "./lifetime";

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

/** The same for children that must be released: each goes with its key, and all of them with the owner of the list. */
export function deriveOwnedChildren<K, T extends Disposable>(
  keysOf: () => Iterable<K>,
  make: (key: K) => T,
): { readonly items$: Readable<readonly T[]> } & Disposable {
  let owned: readonly T[] = [];
  const children$ = deriveChildren(keysOf, make);
  const items$ = derive(() => {
    const children = children$.value;
    const staying = new Set(children);
    const gone = owned.filter((child) => !staying.has(child));
    owned = children;
    untracked(() => gone.forEach((child) => child.dispose()));
    return children;
  });
  return { items$, dispose: () => owned.forEach((child) => child.dispose()) };
}
