import { mapTexts } from "#/base/map-texts";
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
  return source && target && copyUnderFreeKeys(new Set([key]), textsOf(source), target).get(key);
}

/**
 * The data for a copy of some nodes or comments. Its texts refer to keys of their own, so that a change of either leaves the
 * other alone. Name the texts that came with them where those may have gone since, or be another package's.
 */
export function withOwnTexts<Data>(
  data: Data,
  tables: TranslationTables,
  texts: TextsByLanguage = textsOf(tables),
): Data {
  const references = copyUnderFreeKeys(translationKeysIn(data), texts, tables);
  const refer = (text: string) => references.get(translationKeyOf(text) ?? "") ?? text;
  return mapTexts(data, refer, "value"); // what people have entered only looks like a reference
}

/** Answers the references to the copies, by the keys that the texts had. */
function copyUnderFreeKeys(
  keys: ReadonlySet<string>,
  texts: TextsByLanguage,
  target: TranslationTables,
): ReadonlyMap<string, string> {
  const taken = new Set<string>();
  const newKeys = new Map(
    Array.from(keys, (key) => {
      const free = freeTranslationKey(target, key, taken);
      taken.add(free);
      return [key, free] as const;
    }),
  );
  const references = new Map<string, string>();
  for (const language of ["en", "zh-CN"] as const) {
    const copies = [...newKeys].flatMap(([key, newKey]) => {
      const text = textIn(texts[language] ?? {}, key);
      return text === undefined ? [] : [{ key, newKey, text }];
    });
    if (copies.length === 0) continue;
    const table$ = target[language];
    try {
      // All at once: each change copies the whole table.
      const added = Object.fromEntries(copies.map(({ newKey, text }) => [newKey, text]));
      table$.set({ ...table$.peek(), ...added });
      for (const { key, newKey } of copies) references.set(key, `%${newKey}%`);
    } catch (error) {
      if (!(error instanceof UnreadableTextsError)) throw error;
      for (const { key, text } of copies) {
        if (!references.has(key)) references.set(key, text); // better in one language than nowhere
        newKeys.delete(key);
      }
    }
  }
  return references;
}

const textsOf = (tables: TranslationTables): TextsByLanguage => ({
  en: tables.en.peek(),
  "zh-CN": tables["zh-CN"].peek(),
});
