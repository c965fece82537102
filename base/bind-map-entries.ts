import { attempt } from "./attempt";
import { type Disposable, type Dispose, release } from "./lifetime";
import type { ReactiveMap } from "./reactive-map";

interface BoundEntry<V> {
  readonly value: V;
  readonly end: Dispose | Disposable | undefined;
}

/**
 * Keeps one effect for each entry of a map: `begin` starts it and answers its end. When an entry gets another value, its
 * effect ends and begins anew; when it leaves, its effect ends. The answer ends them all.
 */
export function bindMapEntries<K, V>(
  map: ReactiveMap<K, V>,
  begin: (value: V, key: K, map: ReactiveMap<K, V>) => Dispose | Disposable | undefined,
  receiver?: unknown,
): Dispose {
  const bound = new Map<K, BoundEntry<V>>();
  const end = (key: K) => {
    const entry = bound.get(key);
    bound.delete(key);
    if (entry?.end) attempt("[bindMapEntries] release failed", () => release(entry.end!));
  };
  const follow = () => {
    const present = map.$.peek();
    for (const key of bound.keys()) if (!present.has(key)) end(key);
    for (const [key, value] of present) {
      const entry = bound.get(key);
      if (entry && Object.is(entry.value, value)) continue;
      end(key);
      bound.set(key, { value, end: begin.call(receiver, value, key, map) });
    }
  };
  const stop = map.subscribe(follow);
  follow();
  return () => {
    stop();
    for (const key of bound.keys()) end(key);
  };
}
