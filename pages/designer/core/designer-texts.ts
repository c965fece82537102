import { derive, type Readable } from "#/base/cell";
import designer from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import type { Translate } from "#/texts/translate";

export type DesignerTranslate = Translate<typeof designer>;

/** The designer's own texts in the language of the page, for stores. @public */
export function designerTexts(language$: Readable<string>): Readable<DesignerTranslate> {
  return derive(() => tableTranslate(designer, language$.value));
}
