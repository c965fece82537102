import type { Icon } from "./icon-data";

/** The files of a published set, and what the look-up service answers. */
export interface IconSetFile {
  readonly icons: Readonly<
    Record<string, Partial<Icon> & { readonly body: string; readonly hidden?: boolean }>
  >;
  readonly aliases?: Readonly<Record<string, { readonly parent: string }>>;
  readonly width?: number;
  readonly height?: number;
}

export interface IconSetMetadata {
  readonly categories?: Readonly<Record<string, readonly string[]>>;
}

/** What users can choose from. */
export interface IconChoice {
  readonly names: readonly string[];
  /** The same icons under the titles of their categories, where the set has any. */
  readonly categories: readonly { readonly title: string; readonly names: readonly string[] }[];
}

const defaultSize = 16;

export function findInSet(set: IconSetFile, name: string): Icon | undefined {
  const own = (record: object, key: string) => Object.hasOwn(record, key);
  const parent = set.aliases && own(set.aliases, name) ? set.aliases[name]!.parent : name;
  if (!own(set.icons, parent)) return undefined;
  const { body, width = set.width, height = set.height } = set.icons[parent]!;
  return { body, width: width || defaultSize, height: height || defaultSize };
}

/** The icons that a set still has, each person in one colour of skin only. */
export function choiceOf(set: IconSetFile, { categories = {} }: IconSetMetadata): IconChoice {
  const names = Object.keys(set.icons).filter(
    (name) => !name.includes("-skin-tone") && !set.icons[name]!.hidden,
  );
  const offered = new Set(names);
  return {
    names,
    categories: Object.entries(categories)
      .map(([title, all]) => ({ title, names: all.filter((name) => offered.has(name)) }))
      .filter((category) => category.names.length > 0),
  };
}

/** The name of the icon for an emoji, whatever its colour of skin. */
export function emojiForText(chars: Readonly<Record<string, string>>, text: string): string | undefined {
  const codes = Array.from(text.trim(), (character) => character.codePointAt(0)!.toString(16));
  const key = codes.filter((code) => !/^(1f3f[b-f]|fe0f)$/.test(code)).join("-");
  return Object.hasOwn(chars, key) ? chars[key] : undefined;
}
