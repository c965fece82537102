/*
 * Decides whether a value may be given to a handle, and words the reason in the user's language
 * where it may not. A fault in the schema comes before a wrong type, and that before what the
 * schema check says of the value, so one fault at most is answered.
 */
import { valueTypeOf } from "#/pages/flow/handles/handle-error";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { needsCheck } from "#/pages/flow/model/schema-check/needs-check";
import { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import { factsOf, widgetKindOf } from "#/pages/flow/model/widget-kind";
import { storePerUser } from "#/pages/session/web-store";
import valueCheckWords from "#/texts/source/tables/value-check";
import { tableTranslate } from "#/texts/table-translate";

interface HandleValueFault {
  readonly code: "CompileError" | "TypeError" | "ValidationError";
  /** For people, in their language. */
  readonly message: string;
}

export const schemaChecksOf = storePerUser("schemaChecks", () => new SchemaChecks());

/** Answers why a value can't be given to a handle; nothing where it can. */
export async function validateHandleValue(
  value: unknown,
  { json_schema: schema = {}, nullable }: InputHandleDef,
  language: string,
  checks: Pick<SchemaChecks, "check">,
): Promise<HandleValueFault | undefined> {
  if (nullable && (value === null || value === undefined)) return undefined;
  // A missing value is left out, so only the schema itself is put to the check.
  const values = value === undefined ? [] : [value];
  const { schemaFault, valueFault } = needsCheck(schema)
    ? await checks.check({ schema, values, language })
    : {};
  if (schemaFault) return { code: "CompileError", message: schemaFault };
  const { valueType: expected } = factsOf(widgetKindOf(schema));
  const actual = valueTypeOf(value);
  // With an expected type, the actual one must be the same. Without one, only undefined fails
  // here, and null goes on to the verdict of the schema check.
  if (expected ? expected !== actual : value === undefined) {
    const words = tableTranslate(valueCheckWords, language);
    const message = words("typeMismatch", {
      expected: expected ?? words("any"),
      actual: actual ?? words("undefined"),
    });
    return { code: "TypeError", message };
  }
  return valueFault ? { code: "ValidationError", message: valueFault } : undefined;
}
