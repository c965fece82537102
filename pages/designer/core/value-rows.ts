import { fieldsOf, listOf } from "#/base/read-fields";
import { propertiesOf } from "#/pages/flow/handles/object-schema";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { isOpenKind, widgetKindOf } from "#/pages/flow/model/widget-kind";
import { firstRows } from "./first-rows";

/** Of the rows that values unfold to, a node draws no more by itself. */
export const mostValueRows = 250;

/** How many rows will stand below a value while nobody has folded any. Stops to count beyond `most`. */
export function valueRows(schema: JsonSchema | undefined, value: unknown, most: number): number {
  const kind = widgetKindOf(schema);
  let parts: readonly (readonly [schema: unknown, value: unknown])[] = [];
  if (kind === "object") {
    const fields = fieldsOf(value);
    parts = firstRows(Object.entries(propertiesOf(schema))).map(([name, own]) => [own, fields[name]]);
  } else if (kind === "array" || (isOpenKind(kind) && Array.isArray(value))) {
    parts = firstRows(listOf(value)).map((item) => [schema?.items, item]);
  }
  let rows = 0;
  for (const [own, part] of parts) {
    if (rows >= most) break;
    rows += 1 + valueRows(own as JsonSchema | undefined, part, most - rows - 1);
  }
  return Math.min(rows, most);
}
