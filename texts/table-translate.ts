import type { Language } from "./language";
import { type TextSource, textsIn } from "./text-source";
import { createTranslate, type Translate } from "./translate";

/** By table and language: a page may have hundreds of views that read the same texts. */
const made = new WeakMap<TextSource, Map<Language, unknown>>();

/** Looks texts up in one of the small tables that carry both languages: Chinese for every Chinese locale, else English. */
export function tableTranslate<Source extends TextSource>(source: Source, locale: string): Translate<Source> {
  const language = locale.toLowerCase().startsWith("zh") ? "zh-CN" : "en";
  const ofTable = made.get(source) ?? new Map<Language, unknown>();
  made.set(source, ofTable);
  const translate = ofTable.get(language) ?? createTranslate(textsIn(language, source));
  ofTable.set(language, translate);
  return translate as Translate<Source>;
}
