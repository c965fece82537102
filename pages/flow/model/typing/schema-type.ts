/*
 * Turns a JSON schema into the text of a type, in whichever language the caller's table of
 * spellings describes. The walk calls itself for list items, union members and object fields, and
 * passes one set of imports through all levels. Helpers keep nested unions in parentheses and
 * merge members that are spelled alike.
 */
import { isRecord } from "#/base/is-record";
import type { JsonSchema } from "../handle-definition";

/** How a language writes the types of values. */
export interface TypeLanguage {
  readonly any: string;
  readonly null: string;
  readonly string: string;
  readonly number: string;
  readonly integer: string;
  readonly boolean: string;
  readonly bytes: string;
  /**
   * Gets the item without parentheses; the language adds them where its syntax needs them.
   */
  list(item: string): string;
  /** A type that stands for everything isn't joined with null. */
  object(
    schema: JsonSchema,
    typeOf: (schema: unknown) => string,
  ): { readonly type: string; readonly final: boolean };
  options(values: readonly unknown[], nullable: boolean): string;
}

/** Names that a text has to import, in the order in which it needs them. */
export type Imports = Set<string>;

const textWidgets = ["color", "text", "dir", "file", "save"];

/** The type of the values that a schema allows. */
export function typeOfSchema(
  language: TypeLanguage,
  schema: unknown,
  nullable: boolean,
  imports: Imports,
): string {
  if (!isRecord(schema)) return language.any;
  const orNull = (type: string) => (nullable ? `${type} | ${language.null}` : type);
  // Nested parts can be null only through their own schema, as `nullable` belongs to the outermost
  // value.
  const typeOf = (part: unknown) => typeOfSchema(language, part, false, imports);
  const imported = (name: string) => {
    imports.add(name);
    return name;
  };

  // The order of the checks decides: a media type wins over a widget, and a widget over `anyOf`,
  // `enum` and `type`.
  switch (schema.contentMediaType) {
    case "zavik/secret":
      return orNull(language.string);
    case "zavik/credential":
      return orNull(imported("CredentialInput"));
    case "zavik/bin":
      return orNull(language.bytes);
    case "zavik/var":
      return language.any;
  }
  const widget = schema["ui:widget"];
  if (widget === "llm::model") return imported("LLMModelOptions");
  if (widget === "llm::messages") return language.list(imported("LLMMessage"));
  if (typeof widget === "string" && widget.includes("::")) return language.any;
  if (textWidgets.includes(widget as string)) return orNull(language.string);
  if (Array.isArray(schema.anyOf)) {
    // Null joins as a member, so a schema that lists it already doesn't name it twice.
    const members = [...schema.anyOf.map(typeOf), ...(nullable ? [language.null] : [])];
    return unionOf(members.map(grouped), language.any);
  }
  if (Array.isArray(schema.enum)) return language.options(schema.enum, nullable);
  switch (schema.type) {
    case "null":
      return language.null;
    case "boolean":
    case "integer":
    case "number":
    case "string":
      return orNull(language[schema.type]);
    case "array":
      return orNull(language.list(typeOf(schema.items)));
    case "object": {
      const { type, final } = language.object(schema, typeOf);
      return final ? type : orNull(type);
    }
    default:
      return language.any;
  }
}

/** In parentheses where another sign would otherwise take a union apart. */
export function grouped(type: string): string {
  // Goes by the text alone, so an object with a union inside one of its fields gets parentheses
  // too.
  return type.includes(" | ") ? `(${type})` : type;
}

export function unionOf(types: readonly string[], any: string): string {
  // One member that allows everything swallows the rest: "number" and "any" give "any".
  const different = [...new Set(types.filter(Boolean))];
  return different.length === 0 || different.includes(any) ? any : different.join(" | ");
}
