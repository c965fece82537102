import { derive, type Readable } from "./cell";
import { ReactiveMap } from "./reactive-map";
import { WeakValueMap } from "./weak-value-map";

const derived = new WeakMap<object, WeakValueMap<unknown, Readable<unknown>>>();

/** Follows one key of a reactive map or of a cell that holds a record. Made once a key and shared while in use. */
export function deriveByKey<K, V>(source: ReactiveMap<K, V>, key: K): Readable<V | undefined>;
export function deriveByKey<T extends object, K extends keyof T>(source: Readable<T>, key: K): Readable<T[K]>;
export function deriveByKey(
  source: ReactiveMap<unknown, unknown> | Readable<object>,
  key: unknown,
): Readable<unknown> {
  let ofSource = derived.get(source);
  if (!ofSource) derived.set(source, (ofSource = new WeakValueMap()));
  return ofSource.ensure(key, () =>
    source instanceof ReactiveMap
      ? derive(() => source.get(key))
      : derive(() => source.value[key as keyof object] as unknown),
  );
}
