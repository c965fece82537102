// What counts as a change of a cell that holds more than one plain value.

/** The same items in the same order. */
export function sameItems<T>(a: readonly T[], b: readonly T[]): boolean {
  return a.length === b.length && a.every((item, index) => Object.is(item, b[index]));
}

/** The same value, or two records with the same own keys and the same values under them. */
export function shallowEqual(a: unknown, b: unknown): boolean {
  return Object.is(a, b) || haveEqualFields(a, b, Object.is);
}

/** Plain data with the same content: texts, numbers, lists and records, however deep. */
export function deepEqual(a: unknown, b: unknown): boolean {
  return haveEqualContent(a, b, true);
}

/** The same, for data that is going to be written: there a field without a value is no field. */
export function equalData(a: unknown, b: unknown): boolean {
  return haveEqualContent(a, b, false);
}

/** Data from outside can be nested more deeply than calls can: what is further inside waits for its turn. */
const mostLevels = 100;

function haveEqualContent(a: unknown, b: unknown, countsAbsent: boolean): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object") return false;
  const waiting = [a, b];
  const areEqual = (one: unknown, other: unknown, level: number): boolean => {
    if (Object.is(one, other)) return true;
    if (typeof one !== "object" || typeof other !== "object" || one === null || other === null) return false;
    if (Array.isArray(one) !== Array.isArray(other)) return false;
    if (level === mostLevels) return waiting.push(one, other) > 0;
    let fields = 0;
    for (const key of Object.keys(other)) if (countsAbsent || other[key as never] !== undefined) fields++;
    for (const key of Object.keys(one)) {
      const value = one[key as never];
      if (!countsAbsent && value === undefined) continue;
      fields--;
      if (!Object.hasOwn(other, key) || !areEqual(value, other[key as never], level + 1)) return false;
    }
    return fields === 0;
  };
  while (waiting.length > 0) if (!areEqual(waiting.pop(), waiting.pop(), 0)) return false;
  return true;
}

function haveEqualFields(a: unknown, b: unknown, equal: (a: unknown, b: unknown) => boolean): boolean {
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && equal(a[key as never], b[key as never]))
  );
}
