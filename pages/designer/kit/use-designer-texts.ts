import designer from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { Language } from "#/texts/language";
import { useLanguage } from "#/pages/kit/use-translate";

const texts = new Map<Language, DesignerTranslate>();

/** Looks the designer's own texts up; the view draws again when the language changes. */
export function useDesignerTexts(): DesignerTranslate {
  const language = useLanguage();
  // A large flow has thousands of views, and they share one table.
  if (!texts.has(language)) texts.set(language, tableTranslate(designer, language));
  return texts.get(language)!;
}
