import { createPageI18n, type PageI18n } from "#/texts/page-i18n";
import { language$ } from "./preferences";

let ready: Promise<PageI18n> | undefined;

/** The page's texts, once their language is loaded. Begins at the first call; later changes of language are kept. */
export function i18nReady(): Promise<PageI18n> {
  ready ??= createPageI18n(language$.peek()).then((i18n) => {
    i18n.lang$.subscribe((language) => language$.set(language));
    return i18n;
  });
  return ready;
}
