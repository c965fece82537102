/**
 * What a source file of texts holds: both languages of a key side by side, so that whoever
 * writes one sees the other. Keys are whole, as a page looks them up.
 */
export type TextSource = Readonly<Record<string, SourceText>>;

/** A text may stand in one language only: then the other falls back to a text of its own. */
export type SourceText =
  | { readonly en: string; readonly zh: string }
  | { readonly en: string }
  | { readonly zh: string };
