import { Ajv, type ErrorObject, type ValidateFunction } from "ajv";
import addFormats from "ajv-formats";
import toEnglish from "ajv-i18n/localize/en";
import toChinese from "ajv-i18n/localize/zh";
import { LruMap } from "#/base/lru-map";
import type { JsonSchema } from "../handle-definition";

export interface SchemaQuestion {
  readonly schema: JsonSchema;
  /** A list, so that an absent value, which none can check, differs from a schema alone. */
  readonly values: readonly unknown[];
  readonly language: string;
}

/** What people read of the faults; nothing where there are none. */
export interface SchemaAnswer {
  /** Then no value can be checked. */
  readonly schemaFault?: string;
  readonly valueFault?: string;
}

const ajv = new Ajv({
  allErrors: true,
  strict: false,
  addUsedSchema: false,
  validateSchema: false, // we do that ourselves
  logger: false,
});
addFormats(ajv);

interface Faults {
  readonly errors?: ErrorObject[] | null | undefined;
}

/** What checks values, or why there is none: faults are told in the language of whoever asks. */
type Compiled = ValidateFunction | Faults | Error;
const compiledSchemas = new LruMap<string, Compiled>(500);

/** Compiles the schema into code and runs it, so it belongs into a worker: schemas come from anywhere. */
export function checkBySchema({ schema, values, language }: SchemaQuestion): SchemaAnswer {
  // The edition that a schema names may be unknown here; what handles use of it is the same in all.
  const { $schema: _, ...rules } = schema;
  const validate = compile(rules);
  if (validate instanceof Error) return { schemaFault: validate.message };
  if (typeof validate !== "function") return { schemaFault: textOfErrors(validate, language) };
  const isRight = values.every((value) => validate(value));
  return isRight ? {} : { valueFault: textOfErrors(validate, language) };
}

function compile(schema: JsonSchema): Compiled {
  const key = JSON.stringify(schema);
  const known = compiledSchemas.get(key);
  if (known) return known;
  let compiled: Compiled;
  try {
    // Thousands of inputs may share one long schema, of which the library compares all options with each other.
    compiled = ajv.validateSchema(schema) ? ajv.compile(schema) : { errors: ajv.errors };
  } catch (error) {
    compiled = error as Error;
  }
  // The library would keep every schema for ever, and refuse a second one of the same `$id`.
  ajv.removeSchema(schema);
  compiledSchemas.set(key, compiled);
  return compiled;
}

function textOfErrors({ errors }: Faults, language: string): string {
  const localize = language.startsWith("zh") ? toChinese : toEnglish;
  localize(errors);
  return ajv.errorsText(errors);
}
