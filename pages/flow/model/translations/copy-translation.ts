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
  if (!source || !target) return undefined;
  const newKey = freeTranslationKey(target, key);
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
