/*
 * Ties the translate function's type to the designer's source texts.
 */
import type designer from "#/texts/source/tables/designer";
import type { Translate } from "#/texts/translate";

export type DesignerTranslate = Translate<typeof designer>;
