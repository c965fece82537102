import { textsIn, type TextSource } from "./text-source";
import { createTranslate, type Translate } from "./translate";

/** Looks texts up in one of the small tables that carry both languages: Chinese for every Chinese locale, else English. */
export function tableTranslate<Source extends TextSource>(source: Source, locale: string): Translate<Source> {
  return createTranslate(textsIn(locale.toLowerCase().startsWith("zh") ? "zh-CN" : "en", source));
}
