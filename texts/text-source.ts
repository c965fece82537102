import type { Language } from "./language";

/**
 * What a source file of texts holds: both languages of a key side by side, so that whoever
 * writes one sees the other. Keys are whole, as a page looks them up.
 */
export type TextSource = Readonly<Record<string, SourceText>>;

/** A text may stand in one language only: then the other falls back to a text of its own. */
type SourceText =
  | { readonly en: string; readonly zh: string }
  | { readonly en: string }
  | { readonly zh: string };

/** The texts of one language. */
export type Texts = Readonly<Record<string, string>>;

/** Takes one language out of a source. */
export function textsIn(language: Language, source: TextSource): Texts {
  const texts: Record<string, string> = {};
  for (const [key, text] of Object.entries(source)) {
    if (language === "en" && "en" in text) texts[key] = text.en;
    if (language === "zh-CN" && "zh" in text) texts[key] = text.zh;
  }
  return texts;
}
