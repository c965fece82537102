/*
 * Writes Python declarations for the inputs and outputs of a block. The shared schema walk picks
 * the type of each handle and asks the table of Python spellings for its parts, while the names it
 * needs gather in one set for the import line.
 */
import type { OutputHandleDef } from "../handle-definition";
import { grouped, type Imports, type TypeLanguage, typeOfSchema } from "./schema-type";

const python: TypeLanguage = {
  any: "typing.Any",
  null: "None",
  string: "str",
  number: "float",
  integer: "int",
  boolean: "bool",
  bytes: "bytes",
  list: (item) => `list[${grouped(item)}]`,
  // Fields of an object are dropped, but null still joins: a nullable one becomes `dict | None`.
  object: () => ({ type: "dict", final: false }),
  options: (values, nullable) =>
    `typing.Literal[${values.map((value) => JSON.stringify(value)).join(", ")}]${nullable ? " | None" : ""}`,
};

/** Typed dictionaries of what a block takes and gives. */
export function pythonTyping(
  inputs: readonly OutputHandleDef[],
  outputs: readonly OutputHandleDef[],
): string {
  const imports: Imports = new Set();
  const typeOf = ({ json_schema, nullable }: OutputHandleDef) =>
    typeOfSchema(python, json_schema, nullable === true, imports);
  // A Python class needs a body, so an empty list becomes an alias instead.
  const dictionary = (name: string, fields: readonly string[]) =>
    fields.length > 0
      ? [`class ${name}(typing.TypedDict):`, ...fields.map((field) => `    ${field}`)]
      : [`${name} = dict[str, typing.Any]`];
  const body = [
    ...dictionary(
      "Inputs",
      inputs.map((def) => `${def.handle}: ${typeOf(def)}`),
    ),
    ...dictionary(
      "Outputs",
      outputs.map((def) => `${def.handle}: typing.NotRequired[${typeOf(def)}]`),
    ),
  ];
  // Read only after the body is built, since building it fills the set.
  const head = imports.size > 0 ? [`from ruvane import ${[...imports].join(", ")}`] : [];
  return ["import typing", ...head, ...body].join("\n");
}
