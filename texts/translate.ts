import { shownLine } from "#/base/foreign-text/shown-line";
import type { Texts, TextSource } from "./text-source";

/** "{{name}}" in a text: an argument takes its place. */
export const placeholder = /\{\{(\S+?)\}\}/g;

type PlaceholderIn<Text> = Text extends `${string}{{${infer Name}}}${infer Rest}`
  ? Name | PlaceholderIn<Rest>
  : never;

/** The keys of a source. "views@1" is no key of its own: it stands in for "views" when "@" is 1. */
type TextKey<Source extends TextSource> = Exclude<keyof Source & string, `${string}@${string}`>;

/** What the text of a key asks for: its placeholders, and "@" where the wording depends on it. */
type ArgumentName<Source extends TextSource, Key extends TextKey<Source>> =
  | PlaceholderIn<Source[Key] extends { readonly en: infer English } ? English : never>
  | (`${Key}@1` extends keyof Source ? "@" : never);

/** The keys whose texts need no arguments. */
export type PlainTextKey<Source extends TextSource> = {
  [Key in TextKey<Source>]: [ArgumentName<Source, Key>] extends [never] ? Key : never;
}[TextKey<Source>];

type Arguments<Name extends string> = [Name] extends [never]
  ? []
  : [values: Readonly<Record<Name, string | number>>];

/** A text whose placeholders are still open, for a view to fill with elements. */
export type SlottedText<Name extends string> = string & { readonly slots?: Name };

export interface Translate<Source extends TextSource> {
  <Key extends TextKey<Source>>(key: Key, ...values: Arguments<ArgumentName<Source, Key>>): string;

  /** The text with its values as they are, for a model to read. People see of a long value the beginning alone. */
  whole<Key extends TextKey<Source>>(key: Key, ...values: Arguments<ArgumentName<Source, Key>>): string;

  /** For names that come from data: the text under `group`, or nothing when there is none. */
  find(group: GroupOf<keyof Source>, name: string): string | undefined;

  /** The text with its placeholders untouched. */
  slotted<Key extends TextKey<Source>>(key: Key): SlottedText<ArgumentName<Source, Key>>;
}

/** Every beginning of a key that ends before a dot. */
type GroupOf<Key> = Key extends `${infer Head}.${infer Rest}` ? Head | `${Head}.${GroupOf<Rest>}` : never;

/** Looks texts up in one language. A key without a text shows as itself, so that it can be found. */
export function createTranslate<Source extends TextSource>(texts: Texts): Translate<Source> {
  // A map, since names from data are looked up too, and "constructor" is no text.
  const table = new Map(Object.entries(texts));

  const fillWith =
    (write: (value: string) => string) =>
    (key: string, values?: Readonly<Record<string, string | number>>): string => {
      const variant = values && table.get(`${key}@${values["@"]}`);
      const text = variant ?? table.get(key) ?? key;
      return values
        ? text.replace(placeholder, (_, name: string) => write(String(values[name] ?? name)))
        : text;
    };

  return Object.assign(fillWith(shownLine), {
    whole: fillWith((value) => value),
    find: (group: string, name: string) => table.get(`${group}.${name}`),
    slotted: (key: string) => table.get(key) ?? key,
  });
}
