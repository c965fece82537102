import { textSearch } from "#/base/foreign-text/text-search";
import type { Option } from "#/pages/kit/fields/option";

interface OwnIcon {
  /** What a package or a user names as its icon, in place of `icon`. */
  readonly ownIcon?: string | undefined;
}

/** Options under one heading. */
interface OptionGroup<Value extends string = string> extends OwnIcon {
  readonly label: string;
  /** The class of an icon. */
  readonly icon?: string;
  readonly options: readonly Option<Value>[];
}

export type MenuOption<Value extends string = string> = Option<Value> & OwnIcon;

export type OptionEntry<Value extends string = string> = MenuOption<Value> | OptionGroup<Value>;

/** What fits a search: options by their words, and whole groups by theirs. */
export function searchOptions<Value extends string>(
  entries: readonly OptionEntry<Value>[],
  query: string,
): readonly OptionEntry<Value>[] {
  const fits = textSearch(query);
  const fitsOption = ({ label, value }: Option<Value>) => fits(label) || fits(value);
  return entries.flatMap((entry) => {
    if (!("options" in entry)) return fitsOption(entry) ? entry : [];
    const options = fits(entry.label) ? entry.options : entry.options.filter(fitsOption);
    return options.length > 0 ? { ...entry, options } : [];
  });
}

/** The option of a value. One that isn't offered any more shows as it is. */
export function optionOf<Value extends string>(
  entries: readonly OptionEntry<Value>[],
  value: Value | undefined,
): Option<Value> | undefined {
  if (value === undefined) return undefined;
  const isChosen = (option: Option<Value>) => option.value === value;
  for (const entry of entries) {
    const found = "options" in entry ? entry.options.find(isChosen) : isChosen(entry) && entry;
    if (found) return found;
  }
  return { value, label: value };
}
