import { attempt } from "./attempt";
import { batch, untracked } from "./cell";
import { type Disposable, type Dispose, release } from "./lifetime";
import type { ReadableMap } from "./reactive-map";

/**
 * Keeps one effect for each entry of a map: `begin` starts it and answers its end. When an entry gets another value, its
 * effect ends and begins anew; when it leaves, its effect ends. The answer ends them all.
 */
export function bindMapEntries<K, V>(
  map: ReadableMap<K, V>,
  begin: (value: V, key: K, map: ReadableMap<K, V>) => Dispose | Disposable | undefined,
  receiver?: unknown,
): Dispose {
  const ends = new Map<K, Dispose | Disposable>();
  const end = (key: K) => {
    const ending = ends.get(key);
    ends.delete(key);
    if (ending) attempt("[bindMapEntries] release failed", () => release(ending));
  };
  const beginAll = (entries: readonly (readonly [K, V])[]) => {
    for (const [key, value] of entries) {
      attempt("[bindMapEntries] an effect failed", () => {
        const ending = begin.call(receiver, value, key, map);
        if (ending) ends.set(key, ending);
      });
    }
  };
  // An effect may change the map. We are told of that when all have begun, and it counts from the entries we began with.
  const stop = map.subscribe(({ came, changed, went }) => {
    const entries = [...changed, ...came].map((key) => [key, map.peek(key) as V] as const);
    for (const key of [...went, ...changed]) end(key);
    beginAll(entries);
  });
  batch(() => beginAll(untracked(() => [...map])));
  return () => {
    stop();
    for (const key of ends.keys()) end(key);
  };
}
