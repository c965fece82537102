import { isRecord } from "./is-record";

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
  return Object.is(a, b) || (Array.isArray(a) === Array.isArray(b) && haveEqualFields(a, b, deepEqual));
}

/** The same, for data that is going to be written: there a field without a value is no field. */
export function equalData(a: unknown, b: unknown): boolean {
  return (
    Object.is(a, b) ||
    (Array.isArray(a) === Array.isArray(b) && haveEqualFields(withoutAbsent(a), withoutAbsent(b), equalData))
  );
}

function withoutAbsent(value: unknown): unknown {
  if (!isRecord(value) || !Object.values(value).includes(undefined)) return value;
  return Object.fromEntries(Object.entries(value).filter(([, field]) => field !== undefined));
}

function haveEqualFields(a: unknown, b: unknown, equal: (a: unknown, b: unknown) => boolean): boolean {
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && equal(a[key as never], b[key as never]))
  );
}
