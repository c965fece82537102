import { listOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";

/** The types of which a value may be, one after the other, for a schema that names several. */
export function typeOptionsOf(schema: JsonSchema | undefined): readonly JsonSchema[] {
  return listOf(schema?.anyOf ?? schema?.oneOf) as readonly JsonSchema[];
}

export function withTypeOption(
  schema: JsonSchema | undefined,
  index: number,
  option: JsonSchema,
): JsonSchema {
  const options = typeOptionsOf(schema);
  return {
    ...schema,
    [schema?.anyOf ? "anyOf" : "oneOf"]: options.map((other, place) => (place === index ? option : other)),
  };
}
