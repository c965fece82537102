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
  return haveEqualContent(a, b, (value) => value);
}

/** The same, for data that is going to be written: there a field without a value is no field. */
export function equalData(a: unknown, b: unknown): boolean {
  return haveEqualContent(a, b, withoutAbsent);
}

function withoutAbsent(value: unknown): unknown {
  if (!isRecord(value) || !Object.values(value).includes(undefined)) return value;
  return Object.fromEntries(Object.entries(value).filter(([, field]) => field !== undefined));
}

/** Data from outside can be nested more deeply than calls can, so what is inside waits for its turn. */
function haveEqualContent(a: unknown, b: unknown, read: (value: unknown) => unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object") return false;
  const left = [a];
  const right = [b];
  const mayBeEqual = (one: unknown, other: unknown) => {
    if (Object.is(one, other)) return true;
    if (typeof one !== "object" || typeof other !== "object") return false;
    left.push(one);
    right.push(other);
    return true;
  };
  while (left.length > 0) {
    const [one, other] = [left.pop(), right.pop()];
    if (Object.is(one, other)) continue;
    if (Array.isArray(one) !== Array.isArray(other)) return false;
    if (!haveEqualFields(read(one), read(other), mayBeEqual)) return false;
  }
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
