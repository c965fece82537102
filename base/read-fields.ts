import { hideEntries, remember } from "./answers";
import { emptyFrozenArray } from "./empty-frozen-array";
import { faultFinder } from "./fault-finder";
import { isRecord } from "./is-record";

// Data from outside comes in many shapes. These readers take any value and fail on none.

/** Reads one kind of value, and answers nothing for any other. */
export type Reader<T> = (value: unknown) => T | undefined;

/** What a reader finds. */
export type Read<From extends Reader<unknown>> = Exclude<ReturnType<From>, undefined>;

/** The fields of a record; none for any other value. */
export function fieldsOf(value: unknown): Readonly<Record<string, unknown>> {
  return isRecord(value) ? value : {};
}

export function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : emptyFrozenArray;
}

export function textOf(value: unknown): string | undefined {
  return typeof value === "string" ? value : undefined;
}

/** JSON can hold numbers such as 1e999, which become infinite. Whoever counts up to one never ends. */
export function numberOf(value: unknown): number | undefined {
  return Number.isFinite(value) ? (value as number) : undefined;
}

/** The last moment that a calendar has, and with a minus the first. */
const lastTime = 8.64e15;

/** A moment, in milliseconds since the epoch. What lies outside every calendar can't be formatted. */
export function timeOf(value: unknown): number | undefined {
  return Math.abs(numberOf(value) ?? Infinity) <= lastTime ? (value as number) : undefined;
}

export function booleanOf(value: unknown): boolean | undefined {
  return typeof value === "boolean" ? value : undefined;
}

/** A record whose fields are somebody's own: they stay as they are. */
export function recordOf(value: unknown): Record<string, unknown> | undefined {
  return isRecord(value) ? value : undefined;
}

/** A value that is somebody's own, null included. */
export function anythingOf(value: unknown): unknown {
  return value;
}

/** One of a few texts. */
export function oneOf<const Choice extends string>(...choices: readonly Choice[]): Reader<Choice> {
  return (value) => (choices.includes(value as Choice) ? (value as Choice) : undefined);
}

/** What one of two readers can read. */
export function either<A, B>(first: Reader<A>, second: Reader<B>): Reader<A | B> {
  return (value) => first(value) ?? second(value);
}

/** For an answer that may be nothing at all, which is null. */
export function orNull<T>(read: Reader<T>): Reader<T | null> {
  return (value) => (value === null ? null : read(value));
}

interface Needed<T> {
  readonly needed: Reader<T>;
}

/** A field without which there is no record, such as its id. */
export function needed<T>(read: Reader<T>): Needed<T> {
  return { needed: read };
}

/** A field that is always there: with this value where it can't be read. */
export function otherwise<T>(read: Reader<T>, value: T): (value: unknown) => T {
  const reader = (given: unknown) => read(given) ?? value;
  typesTaken.set(reader, typesTaken.get(read));
  return reader;
}

/** The types of which a reader takes every value, for those that do. */
const typesTaken = new WeakMap<Reader<unknown>, string | undefined>([
  [textOf, "string"],
  [booleanOf, "boolean"],
]);

type Fields = Readonly<Record<string, Reader<unknown> | Needed<unknown>>>;
type FieldOf<Field> = Field extends Needed<infer T> ? T : Field extends (value: unknown) => infer T ? T : 0;
type OptionalKey<Shape> = {
  [Key in keyof Shape]: Shape[Key] extends Needed<unknown>
    ? never
    : undefined extends FieldOf<Shape[Key]>
      ? Key
      : never;
}[keyof Shape];
type Flat<T> = { [Key in keyof T]: T[Key] };
type RecordOf<Shape> = Flat<
  { [Key in Exclude<keyof Shape, OptionalKey<Shape>>]: FieldOf<Shape[Key]> } & {
    [Key in OptionalKey<Shape>]?: FieldOf<Shape[Key]>;
  }
>;

/**
 * Reads a record by its fields: one that can't be read is absent. A record that needs no mending is the very one that
 * came, with all fields that nobody asks for.
 */
export function recordReader<Shape extends Fields>(shape: Shape): Reader<RecordOf<Shape>> {
  const fields = Object.entries(shape).map(([key, field]) => {
    const isNeeded = typeof field !== "function";
    const read = isNeeded ? field.needed : field;
    const isDue = isNeeded || read(undefined) !== undefined;
    return { key, isNeeded, read, isDue, type: typesTaken.get(read) };
  });
  const faultOf = faultFinder(fields);
  return (value) => {
    if (!isRecord(value)) return undefined;
    const fault = faultOf(value);
    if (!fault) return value as RecordOf<Shape>;
    let mended: Record<string, unknown> | undefined;
    for (const { key, read, isNeeded } of fields) {
      const given = value[key];
      // To read it again would take twice as long with each level of records within each other.
      const found = key === fault.key ? fault.found : read(given);
      if (found === undefined && isNeeded) return undefined;
      if (found === given) continue;
      mended ??= { ...value };
      if (found === undefined) delete mended[key];
      else mended[key] = found;
    }
    if (mended) remember(mended, value);
    return (mended ?? value) as RecordOf<Shape>;
  };
}

/**
 * Reads records of several kinds, which one field tells apart. Those of a kind that isn't listed can't be read, unless
 * `hasOthers` lets them through as they are, for users that pass over them.
 */
export function kindReader<Key extends string, Kinds extends Readonly<Record<string, Fields>>>(
  key: Key,
  kinds: Kinds,
  hasOthers = false,
): Reader<{ [Kind in keyof Kinds]: Flat<Record<Key, Kind> & RecordOf<Kinds[Kind]>> }[keyof Kinds]> {
  const readers = new Map<unknown, Reader<unknown>>(
    Object.entries(kinds).map(([kind, shape]) => [kind, recordReader(shape)]),
  );
  return (value) => {
    const kind = fieldsOf(value)[key];
    const read = readers.get(kind);
    if (read) return read(value) as never;
    return hasOthers && typeof kind === "string" ? (value as never) : undefined;
  };
}

/** Reads a list without the entries that can't be read. Some services write an empty one as null. */
export function listReader<T>(read: Reader<T>): Reader<T[]> {
  return (value) => {
    if (value === null) return [];
    if (!Array.isArray(value)) return undefined;
    let mended: unknown[] | undefined;
    let hidden: unknown[] | undefined;
    for (let index = 0; index < value.length; index++) {
      const given: unknown = value[index];
      const found = read(given);
      if (found === undefined || found !== given) mended ??= value.slice(0, index);
      if (found === undefined) (hidden ??= []).push(given);
      else mended?.push(found);
    }
    if (!mended) return value as T[];
    remember(mended, value);
    if (hidden) hideEntries(mended, hidden);
    return mended as T[];
  };
}

/** Reads no more than so many entries, where nobody needs the others: a hundred thousand take long. */
export function firstOf<T>(most: number, readList: Reader<T>): Reader<T> {
  return (value) => readList(Array.isArray(value) && value.length > most ? value.slice(0, most) : value);
}

/**
 * The list for which a record is asked. Some services write an empty one as null, or leave it out; with anything else in its
 * place the record can't be read, so that no list looks empty that isn't.
 */
export function entriesReader<T>(read: Reader<T>): Needed<T[]> {
  const readList = listReader(read);
  return needed((value) => readList(value ?? null));
}

/** Reads entries of one kind under any keys, without those that can't be read. */
export function tableReader<T>(read: Reader<T>): Reader<Record<string, T>> {
  return (value) => {
    if (value === null) return {};
    if (!isRecord(value)) return undefined;
    let mended: Record<string, unknown> | undefined;
    for (const [key, given] of Object.entries(value)) {
      const found = read(given);
      if (found !== undefined && found === given) continue;
      mended ??= { ...value };
      if (found === undefined) delete mended[key];
      else mended[key] = found;
    }
    if (mended) remember(mended, value);
    return (mended ?? value) as Record<string, T>;
  };
}
