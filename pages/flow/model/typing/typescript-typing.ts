/*
 * Writes the inputs and outputs of a block as TypeScript aliases, or as JSDoc typedefs for
 * JavaScript. Both forms build their fields through the same helper and the same spellings, so
 * they differ only in the frame around them. Each call collects its imports in a set of its own
 * while the fields are written.
 */
import { fieldsOf } from "#/base/read-fields";
import type { OutputHandleDef } from "../handle-definition";
import { grouped, type Imports, type TypeLanguage, typeOfSchema, unionOf } from "./schema-type";

const typescript: TypeLanguage = {
  any: "any",
  null: "null",
  string: "string",
  number: "number",
  integer: "number",
  boolean: "boolean",
  bytes: "Buffer",
  // Without parentheses, `string | null[]` would make only the null a list.
  list: (item) => `${grouped(item)}[]`,
  object({ properties, required }, typeOf) {
    // Without a list of required names no field is marked optional; with an empty list all are.
    const needed = Array.isArray(required) ? new Set<unknown>(required) : undefined;
    const fields = Object.entries(fieldsOf(properties)).map(([name, schema]) => {
      const optional = needed && !needed.has(name);
      return `${name}${optional ? "?" : ""}: ${typeOf(schema)}`;
    });
    // Final, so a nullable object without known fields isn't joined with null.
    if (fields.length === 0) return { type: "Record<string, any>", final: true };
    return { type: `{ ${fields.join("; ")} }`, final: false };
  },
  // Null is added before the values are written, so one among the choices isn't repeated: "s" and
  // 1 become `"s" | 1 | null`.
  options: (values, nullable) =>
    unionOf(
      (nullable ? [...values, null] : values).map((value) => JSON.stringify(value)),
      "any",
    ),
};

const typesModule = "@zavik/types/ruvane";

/** Type aliases of what a block takes and gives. */
export function typeScriptTyping(
  inputs: readonly OutputHandleDef[],
  outputs: readonly OutputHandleDef[],
): string {
  const imports: Imports = new Set();
  const body = [
    "type Inputs = {",
    ...inputs.map((def) => `  ${fieldOf(def, imports)}`),
    "};",
    "type Outputs = {",
    ...outputs.map((def) => `  ${fieldOf(def, imports)}`),
    "};",
  ];
  // Must follow the body, whose fields fill the set.
  const head = imports.size > 0 ? [`import type { ${[...imports].join(", ")} } from "${typesModule}";`] : [];
  return [...head, ...body].join("\n");
}

/** The same as a comment for JavaScript. */
export function jsDocTyping(inputs: readonly OutputHandleDef[], outputs: readonly OutputHandleDef[]): string {
  const imports: Imports = new Set();
  const body = [
    "@typedef {{",
    ...inputs.map((def) => `  ${fieldOf(def, imports)}`),
    "}} Inputs;",
    "@typedef {{",
    ...outputs.map((def) => `  ${fieldOf(def, imports)}`),
    "}} Outputs;",
  ];
  const head = imports.size > 0 ? [`@import { ${[...imports].join(", ")} } from "${typesModule}";`] : [];
  return ["/**", ...[...head, ...body].map((line) => ` * ${line}`), " */"].join("\n");
}

function fieldOf({ handle, json_schema, nullable }: OutputHandleDef, imports: Imports): string {
  return `${handle}: ${typeOfSchema(typescript, json_schema, nullable === true, imports)};`;
}
