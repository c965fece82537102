import { isRecord } from "#/base/is-record";
import {
  freeTranslationKey,
  type TableLanguage,
  textIn,
  translationKeyOf,
  translationKeysIn,
  type TranslationTable,
  type TranslationTables,
} from "./translation-tables";

/**
 * Takes a text of a manifest from one package to another, together with what it refers to. Nothing where that can't go
 * along.
 */
export function copyTranslation(
  text: string | undefined,
  source: TranslationTables | undefined,
  target: TranslationTables | undefined,
): string | undefined {
  const key = translationKeyOf(text);
  if (key === undefined || source === target) return text;
  return source && target && copyUnderFreeKey(key, source, target, key);
}

/**
 * The text for a copy within the same package, such as that of a comment. It refers to a key of its own, so that a change
 * of either leaves the other alone.
 */
export function duplicateTranslation(
  text: string | undefined,
  tables: TranslationTables,
  wantedKey?: string,
): string | undefined {
  const key = translationKeyOf(text);
  return key === undefined ? text : (copyUnderFreeKey(key, tables, tables, wantedKey || key) ?? text);
}

/**
 * The same for all texts of some nodes, as far as `texts` tells them: those that were copied may have gone since, or be
 * another package's.
 */
export function withOwnTexts<Data>(
  data: Data,
  tables: TranslationTables,
  texts: Readonly<Partial<Record<TableLanguage, TranslationTable>>> = {},
): Data {
  const newKeys = new Map<string, string>();
  for (const key of translationKeysIn(data)) {
    const languages = (["en", "zh-CN"] as const).filter((own) => Object.hasOwn(texts[own] ?? {}, key));
    if (languages.length === 0) continue;
    const newKey = freeTranslationKey(tables, key);
    newKeys.set(`%${key}%`, `%${newKey}%`);
    for (const language of languages) {
      tables[language].set({ ...tables[language].peek(), [newKey]: texts[language]![key]! });
    }
  }
  return mapTexts(data, (text) => newKeys.get(text) ?? text) as Data;
}

/** What people have entered as a value only looks like a reference. */
function mapTexts(data: unknown, map: (text: string) => string): unknown {
  if (typeof data === "string") return map(data);
  if (Array.isArray(data)) return data.map((item) => mapTexts(item, map));
  if (!isRecord(data)) return data;
  return Object.fromEntries(
    Object.entries(data).map(([key, field]) => [key, key === "value" ? field : mapTexts(field, map)]),
  );
}

function copyUnderFreeKey(
  key: string,
  source: TranslationTables,
  target: TranslationTables,
  wantedKey: string,
): string | undefined {
  const newKey = freeTranslationKey(target, wantedKey);
  let isCopied = false;
  for (const language of ["en", "zh-CN"] as const) {
    const translation = textIn(source[language].peek(), key);
    if (translation === undefined) continue;
    const table$ = target[language];
    table$.set({ ...table$.peek(), [newKey]: translation });
    isCopied = true;
  }
  return isCopied ? `%${newKey}%` : undefined;
}
