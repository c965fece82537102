import { I18n } from "./i18n";
import type { Language } from "./language";
import type { PageSource } from "./page-source";
import type { Texts } from "./text-source";
import type { PlainTextKey, Translate } from "./translate";

export type PageI18n = I18n<PageSource>;
export type PageTranslate = Translate<PageSource>;
/** Names a text that needs no arguments: what a store says when a view is to show it. */
export type PageTextKey = PlainTextKey<PageSource>;

/** The texts of the pages, in `language` to begin with. */
export function createPageI18n(language: Language): Promise<PageI18n> {
  return I18n.create<PageSource>(loadPageTexts, language);
}

async function loadPageTexts(language: Language): Promise<Texts> {
  const loaded = language === "en" ? import("./languages/pages-en") : import("./languages/pages-zh");
  return (await loaded).default;
}
