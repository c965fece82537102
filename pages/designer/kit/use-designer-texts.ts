import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import { useLanguage } from "#/pages/kit/use-translate";
import designer from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";

/** Looks the designer's own texts up; the view draws again when the language changes. */
export function useDesignerTexts(): DesignerTranslate {
  return tableTranslate(designer, useLanguage());
}
