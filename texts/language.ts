/** The languages of the interface. */
export type Language = "en" | "zh-CN";

const languages: readonly Language[] = ["en", "zh-CN"];

export function isLanguage(text: string | null): text is Language {
  return languages.some((language) => language === text);
}

/** The language in which a system with this locale sees the pages first. */
export function languageOfLocale(locale: string): Language {
  return languages.find((language) => locale.toLowerCase().startsWith(language.toLowerCase())) ?? "en";
}
