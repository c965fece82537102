/** A text in the languages of the client. */
export interface Localized {
  readonly en: string;
  readonly zh: string;
}

/** `language` as clients name it, such as "zh-CN". */
export function inLanguage(text: Localized, language: string | null): string {
  return language?.startsWith("zh") ? text.zh : text.en;
}
