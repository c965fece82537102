import type { Writable } from "#/base/cell";
import { nextNumber } from "#/base/free-name";

/** The texts of a package in one language, by key. */
export type TranslationTable = Readonly<Record<string, string>>;

/** The texts that a package brings, in the two languages that it can. */
export interface TranslationTables {
  readonly en: Writable<TranslationTable>;
  readonly "zh-CN": Writable<TranslationTable>;
}

export type TableLanguage = keyof TranslationTables;

/** Texts that are on their way from one package to another. */
export type TextsByLanguage = Readonly<Partial<Record<TableLanguage, TranslationTable>>>;

/** The table that serves an interface in this language. */
export function tableLanguageOf(language: string): TableLanguage {
  return language === "zh-CN" ? "zh-CN" : "en";
}

export function otherTableLanguage(language: string): TableLanguage {
  return language === "en" ? "zh-CN" : "en";
}

/** The language in which a text is written, whatever the interface speaks; that of the interface where the letters don't tell. */
export function tableLanguageOfText(text: string, language: string): TableLanguage {
  if (/\p{Script=Han}/u.test(text)) return "zh-CN";
  return /^[\t\n\r -~]+$/.test(text) ? "en" : tableLanguageOf(language);
}

/** The text of a key in the given language, else in the other one. Reads cells, so derive it. */
export function translateFrom(tables: TranslationTables, language: string, key: string): string | undefined {
  const own = tableLanguageOf(language);
  return textIn(tables[own].value, key) || textIn(tables[otherTableLanguage(own)].value, key) || undefined;
}

/** The key itself when no table has it, else the key with the next free number. */
export function freeTranslationKey(
  { en, "zh-CN": chinese }: TranslationTables,
  key: string,
  taken?: ReadonlySet<string>,
): string {
  const isTaken = (name: string) =>
    taken?.has(name) || [en, chinese].some((table$) => Object.hasOwn(table$.peek(), name));
  return isTaken(key) ? `${key}${nextNumber(1, (number) => isTaken(`${key}${number}`))}` : key;
}

export function textIn(table: TranslationTable, key: string): string | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** The key of a text that stands for a translation, as "%key%". */
export function translationKeyOf(text: string | undefined): string | undefined {
  return /^%(.+)%$/s.exec(text ?? "")?.[1];
}

/** The keys of all references in some data. */
export function translationKeysIn(data: unknown): ReadonlySet<string> {
  const keys = new Set<string>();
  const rest = [data];
  while (rest.length > 0) {
    const value = rest.pop();
    const key = typeof value === "string" ? translationKeyOf(value) : undefined;
    if (key !== undefined) keys.add(key);
    if (typeof value !== "object" || value === null) continue;
    for (const inner of Object.values(value).toReversed()) rest.push(inner);
  }
  return keys;
}
