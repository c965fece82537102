import { createContext } from "react";
import type { Writable } from "#/base/cell";
import type { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import {
  type TableLanguage,
  textIn,
  type TranslationTable,
} from "#/pages/flow/model/translations/translation-tables";

/** What a designer offers to those who translate the texts of its package. */
export interface TranslationEditing {
  readonly translations: PackageTranslations;
  /** Translates a text. Fails with a reason for people. */
  readonly translate?: (text: string, from: TableLanguage, to: TableLanguage) => Promise<string>;
  /** Something refers no longer to a text, which may go if nothing else does. */
  readonly release?: (reference: string) => void;
}

/** Absent where texts can't be translated. */
export const TranslationsContext = createContext<TranslationEditing | undefined>(undefined);

type TextField = Writable<string | undefined>;

export function setTranslation(table$: Writable<TranslationTable>, key: string, text: string): void {
  table$.set({ ...table$.peek(), [key]: text });
}

/** Makes a field refer to a text of its own, which can be translated from then on. */
export function enableTranslation(
  { translations }: TranslationEditing,
  field$: TextField,
  hint?: string,
): void {
  const key = translations.add(field$.peek() ?? "", hint);
  if (key !== undefined) field$.set(`%${key}%`);
}

/** Lets a field refer to its texts by another key. Where that has a text already, this one is shown. */
export function renameTranslation(
  editing: TranslationEditing,
  field$: TextField,
  key: string,
  next: string,
): void {
  if (!next || next === key || next === "__proto__") return;
  const { tables } = editing.translations;
  for (const table$ of [tables.en, tables["zh-CN"]]) {
    const text = textIn(table$.peek(), key);
    if (text && !Object.hasOwn(table$.peek(), next)) setTranslation(table$, next, text);
  }
  field$.set(`%${next}%`);
  editing.release?.(`%${key}%`);
}

/** Puts the text that people see now back into its field. */
export function removeTranslation(editing: TranslationEditing, field$: TextField): void {
  const reference = field$.peek();
  const text = editing.translations.display(reference);
  field$.set(text === reference ? undefined : text);
  if (reference) editing.release?.(reference);
}
