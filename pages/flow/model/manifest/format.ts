import { isRecord } from "#/base/is-record";
import { parseNumberOption, parseTextOption, parseVersionOption } from "#/base/read-options";

/**
 * How one piece of a manifest is read and written. Data that doesn't fit reads as nothing and is never reported: people
 * and agents write these files, and what one program doesn't understand another may.
 */
export interface Format<T> {
  readonly read: (data: unknown) => T | undefined;
  /** Of a record: the fields that are known. A change leaves all others in the file as they are. */
  readonly fields?: Formats;
  /** Of a list, or of a record with keys of its author's own. */
  readonly entry?: Format<unknown>;
  /** Of an entry in a list: what tells it from the others, so that a change finds it again. */
  readonly nameOf?: (entry: Readonly<Record<string, unknown>>) => unknown;
  /** A text that gets lines of its own when it has several. */
  readonly prose?: boolean;
}

export type Formats = Readonly<Record<string, Format<unknown>>>;
export type ReadAs<F> = F extends Format<infer T> ? T : never;

/** Any data, as it is. */
export const data: Format<unknown> = { read: (value) => value };
export const text: Format<string> = { read: (value) => parseTextOption(value).unwrapOr() };
export const filledText: Format<string> = { read: (value) => text.read(value) || undefined };
export const prose: Format<string> = { ...text, prose: true };
export const version: Format<string> = { read: (value) => parseVersionOption(value).unwrapOr() };
export const boolean: Format<boolean> = { read: (value) => (typeof value === "boolean" ? value : undefined) };
/** Set or not; an absent one isn't. */
export const flag: Format<boolean> = { read: (value) => value === true };
export const number: Format<number> = { read: (value) => parseNumberOption(value).unwrapOr() };
export const positiveNumber: Format<number> = {
  read(value) {
    const read = number.read(value);
    return read !== undefined && read > 0 && read < Infinity ? read : undefined;
  },
};

export function oneOf<const T extends string>(values: readonly T[]): Format<T> {
  return { read: (value) => values.find((known) => known === value) };
}

/** Entries that don't read are left out; they stay in the file. */
export function list<T>(entry: Format<T>): Format<readonly T[]> {
  return {
    entry,
    read: (value) =>
      Array.isArray(value)
        ? value.map((item) => entry.read(item)).filter((item) => item !== undefined)
        : undefined,
  };
}

/**
 * A record with these fields. It reads only when the fields of `required` do, and the first of them is its name in a
 * list.
 */
export function record<T extends object>(
  fields: { readonly [Key in keyof Required<T>]: Format<NonNullable<T[Key]> | T[Key]> },
  ...required: readonly (keyof T & string)[]
): Format<T> {
  const entries = Object.entries<Format<unknown>>(fields);
  return {
    fields: fields as Formats,
    nameOf: (value) => (required[0] === undefined ? undefined : value[required[0]]),
    read(value) {
      if (!isRecord(value)) return undefined;
      const read: Record<string, unknown> = {};
      for (const [key, format] of entries) {
        const field = format.read(Object.hasOwn(value, key) ? value[key] : undefined);
        if (field !== undefined) read[key] = field;
        else if (required.includes(key as never)) return undefined;
      }
      return read as T;
    },
  };
}

/** What reads in the first way, or else in the second. */
export function either<A, B>(first: Format<A>, second: Format<B>): Format<A | B> {
  return {
    fields: { ...second.fields, ...first.fields },
    nameOf: (value) => first.nameOf?.(value) ?? second.nameOf?.(value),
    read: (value) => first.read(value) ?? second.read(value),
  };
}
