import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import designer from "#/texts/source/tables/designer";

/** What people read of a fault. One that begins with "$" names a text of the designer's. */
export function warningText(words: DesignerTranslate, message: string): string {
  const key = `inputHandleEditor.${message.slice(1)}`;
  return message.startsWith("$") && isKey(key) ? words(key as "inputHandleEditor.filePathEmpty") : message;
}

function isKey(key: string): boolean {
  return Object.hasOwn(designer, key);
}
