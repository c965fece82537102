// Transforms that answer the same list when nothing changed, so that readers who compare by identity stay quiet.

/** A mapping function that answers this removes the element. */
export const dropMarker = Symbol("Negative");

// oxlint-disable-next-line typescript/no-explicit-any -- the receiver is whatever the function's own `this` is
type Visit<T, Result> = (this: any, element: T, index: number, list: readonly T[]) => Result;

export function mapPreserving<T, Result = T>(
  list: readonly T[],
  map: Visit<T, Result | typeof dropMarker>,
  receiver?: unknown,
): readonly Result[];
export function mapPreserving<T, Result = T>(
  list: readonly T[] | undefined,
  map: Visit<T, Result | typeof dropMarker>,
  receiver?: unknown,
): readonly Result[] | undefined;
export function mapPreserving(
  list: readonly unknown[] | undefined,
  map: Visit<unknown, unknown>,
  receiver?: unknown,
): readonly unknown[] | undefined {
  let changed: unknown[] | undefined;
  list?.forEach((element, index) => {
    const result = map.call(receiver, element, index, list);
    if (!changed && Object.is(result, element)) return;
    changed ??= list.slice(0, index);
    if (result !== dropMarker) changed.push(result);
  });
  return changed ?? list;
}

export function filterPreserving<T>(
  list: readonly T[],
  test: Visit<T, unknown>,
  receiver?: unknown,
): readonly T[];
export function filterPreserving<T>(
  list: readonly T[] | undefined,
  test: Visit<T, unknown>,
  receiver?: unknown,
): readonly T[] | undefined;
export function filterPreserving<T>(
  list: readonly T[] | undefined,
  test: Visit<T, unknown>,
  receiver?: unknown,
): readonly T[] | undefined {
  return mapPreserving(list, (element, index, all) =>
    test.call(receiver, element, index, all) ? element : dropMarker,
  );
}
