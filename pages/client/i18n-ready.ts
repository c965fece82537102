import { createPageI18n, type PageI18n } from "#/texts/page-texts";
import { language$ } from "./preferences";

/** The page's texts, once those of its first language are there. Every switch is remembered. */
export const i18nReady: Promise<PageI18n> = createPageI18n(language$.peek()).then((i18n) => {
  i18n.lang$.subscribe((language) => language$.set(language));
  return i18n;
});
