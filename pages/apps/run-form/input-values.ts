import { equalData } from "#/base/equality";
import { isChosenReference } from "#/pages/client/vault-reference";
import { parseDateValue } from "#/pages/flow/model/date-value";
import { type InputHandleDef, isHandleGroup, type JsonSchema } from "#/pages/flow/model/handle-definition";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import { factsOf, widgetKindOf } from "#/pages/flow/model/widget-kind";
import { inputFieldKindOf } from "./input-field-kind";
import { modelParametersOf } from "./model-parameters";
import { markOfTime, proposedSavePath } from "./paths/save-path";

/** What a block gets for a run, by the names of its inputs. */
export type InputValues = Readonly<Record<string, unknown>>;

/** What people have entered so far, by input. */
export type EnteredValues = ReadonlyMap<string, unknown>;

/** The part of a block's description that its form is made from. */
export type RunnableBlock = Pick<BlockInfo, "blockName" | "inputHandleDefs">;

/** A block's inputs, without the headings between them. */
export function inputsOf({ inputHandleDefs = [] }: RunnableBlock): readonly InputHandleDef[] {
  return inputHandleDefs.filter((entry) => !isHandleGroup(entry)) as InputHandleDef[];
}

/** Inputs may have any name, also one that every record knows. */
export function valueOf(values: InputValues, handle: string): unknown {
  return Object.hasOwn(values, handle) ? values[handle] : undefined;
}

/** What an input proposes where nobody has entered anything yet. */
export function proposedValueOf(def: InputHandleDef, blockName: string, now: number): unknown {
  const { handle, nullable, value, json_schema: schema } = def;
  if (value !== undefined && (value !== null || nullable)) return value;
  const kind = widgetKindOf(schema);
  if (kind === "dir" && nullable && blockName && handle) return placeName(blockName, handle);
  if (kind === "save") return newFileFor(def, blockName, now);
  return value === undefined && kind === "select" ? schemaOptionsOf(schema)[0]?.value : value;
}

/** What an input begins with of earlier values. It asks for nothing that was left out, but a block has to write somewhere. */
export function keptValueOf(
  values: InputValues,
  def: InputHandleDef,
  blockName: string,
  now: number,
): unknown {
  const value = valueOf(values, def.handle);
  const isMissing = value == null && !def.nullable && widgetKindOf(def.json_schema) === "save";
  return isMissing ? newFileFor(def, blockName, now) : value;
}

/** For each form another one. */
function newFileFor({ handle }: InputHandleDef, blockName: string, now: number): string | undefined {
  return blockName && handle ? placeName(blockName, handle) + markOfTime(now) : undefined;
}

/** Strangers name both, and no path of the user. */
const placeName = (blockName: string, handle: string) => `${blockName}_${handle}`.replaceAll("/", "_");

/** A value as its field shows it before anybody has touched it: a switch that is off says no, and not nothing. */
export function shownFromStart(value: unknown, def: InputHandleDef, now = Date.now()): unknown {
  const { json_schema: schema, nullable } = def;
  const kind = inputFieldKindOf(schema);
  if (kind === "save") return proposedSavePath(value, schema, now);
  if (kind === "date" && isFilled(value) && !parseDateValue(value)) return undefined;
  if (isUnchosen(value, schema)) return undefined;
  if (nullable || value !== undefined) return value;
  if (kind === "boolean") return false;
  if (kind === "null") return null;
  return kind === "languageModel" ? modelParametersOf(value) : undefined;
}

/** An author may offer an empty text or null as a choice, and what must be null has no other value. */
export function isOffered(schema: JsonSchema | undefined, value: unknown): boolean {
  const kind = widgetKindOf(schema);
  if (kind === "null") return value === null;
  return kind === "select" && schemaOptionsOf(schema).some((option) => equalData(option.value, value));
}

/** Whether an input for a secret or credential holds something that nobody can have chosen from their vault. */
export function isUnchosen(value: unknown, schema: JsonSchema | undefined): boolean {
  const kind = widgetKindOf(schema);
  return (kind === "secret" || kind === "credential") && isFilled(value) && !isChosenReference(kind, value);
}

export function isFilled(value: unknown): boolean {
  return value != null && value !== "" && !(Array.isArray(value) && value.length === 0);
}

/**
 * What an input holds after somebody has entered a value or taken it away. An optional one whose text was deleted is as if
 * nobody had touched it. The cloud gives an absent one its default, so unless that is empty, too, null says that it is.
 */
export function enteredValueOf(def: InputHandleDef, value: unknown): unknown {
  const isDeleted =
    value === "" && def.nullable && factsOf(widgetKindOf(def.json_schema)).valueType === "string";
  if (value !== undefined && !isDeleted) return value;
  return def.nullable && isFilled(def.value) ? null : shownFromStart(undefined, def);
}
