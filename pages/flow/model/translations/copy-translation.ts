import { isRecord } from "#/base/is-record";
import { UnreadableTextsError } from "./translation-file";
import {
  freeTranslationKey,
  type TextsByLanguage,
  textIn,
  translationKeyOf,
  translationKeysIn,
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
  return source && target && copyUnderFreeKey(key, textsOf(source), target, key);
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
  if (key === undefined) return text;
  return copyUnderFreeKey(key, textsOf(tables), tables, wantedKey || key) ?? text;
}

/**
 * The same for all texts of some nodes. Name the texts that came with them where those may have gone since, or be another
 * package's.
 */
export function withOwnTexts<Data>(
  data: Data,
  tables: TranslationTables,
  texts: TextsByLanguage = textsOf(tables),
): Data {
  const references = new Map<string, string | undefined>();
  for (const key of translationKeysIn(data)) {
    references.set(`%${key}%`, copyUnderFreeKey(key, texts, tables, key));
  }
  return mapTexts(data, (text) => references.get(text) ?? text) as Data;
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
  texts: TextsByLanguage,
  target: TranslationTables,
  wantedKey: string,
): string | undefined {
  const newKey = freeTranslationKey(target, wantedKey);
  let copied: string | undefined;
  for (const language of ["en", "zh-CN"] as const) {
    const translation = textIn(texts[language] ?? {}, key);
    if (translation === undefined) continue;
    const table$ = target[language];
    try {
      table$.set({ ...table$.peek(), [newKey]: translation });
    } catch (error) {
      if (!(error instanceof UnreadableTextsError)) throw error;
      return copied ?? translation; // better in one language than nowhere
    }
    copied = `%${newKey}%`;
  }
  return copied;
}

const textsOf = (tables: TranslationTables): TextsByLanguage => ({
  en: tables.en.peek(),
  "zh-CN": tables["zh-CN"].peek(),
});
