import type { JsonSchema } from "../handle-definition";

const plainTypes: readonly unknown[] = [undefined, "string", "number", "boolean", "null"];
const plainKeys = ["type", "title", "description", "contentMediaType", "ui:widget", "ui:options"];

/** Tells whether a schema demands more of a value than its type. Most don't, and need no worker. */
export function needsCheck(schema: JsonSchema): boolean {
  return !plainTypes.includes(schema.type) || Object.keys(schema).some((key) => !plainKeys.includes(key));
}
