import { fieldsOf } from "#/base/read-fields";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { type WidgetKind, widgetKindOf } from "#/pages/flow/model/widget-kind";

/** The kinds of handles, and two that only a form for a run tells apart. */
export type InputFieldKind = WidgetKind | "files" | "languageModel";

/** Which field asks for a value of this schema. */
export function inputFieldKindOf(schema: JsonSchema | undefined): InputFieldKind {
  const kind = widgetKindOf(schema);
  const items = fieldsOf(schema?.["items"]);
  if (kind === "array" && (items["ui:widget"] === "file" || isAddress(items))) return "files";
  if (schema?.["ui:widget"] === "llm::model") return "languageModel";
  return kind === "string" && isAddress(schema!) ? "file" : kind;
}

function isAddress({ type, format }: JsonSchema): boolean {
  return type === "string" && format === "uri";
}
