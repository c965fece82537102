import { freeTranslationKey, textIn, translationKeyOf, type TranslationTables } from "./translation-tables";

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
