import type { JsonSchema } from "../model/handle-definition";
import type { SchemaAnswer } from "../model/schema-check/check-by-schema";
import { factsOf, type ValueType, widgetKindOf } from "../model/widget-kind";
import { type VaultContents, vaultFaultOf } from "./vault-fault";

/** A message that begins with "$" is a key of the designer's texts, below "inputHandleEditor". */
export type HandleRowError =
  | { readonly type: "typeError" }
  | { readonly type: "validationError"; readonly message: string };

interface HandleInput {
  readonly schema: JsonSchema | undefined;
  readonly value: unknown;
  readonly nullable: boolean;
  /** Its value comes from another node. */
  readonly isConnected: boolean;
  /** Nothing in a designer without a vault: there nobody can tell. */
  readonly vault: VaultContents | undefined;
  /** Of a file or folder that has been looked for. */
  readonly pathExists: boolean | undefined;
  /** What the check by the schema has found so far. */
  readonly answer: SchemaAnswer;
}

/** What keeps a handle's value from being used. Reads cells of the vault, so derive it. */
export function handleError(input: HandleInput): HandleRowError | undefined {
  const { schema, value, nullable, isConnected, vault, pathExists, answer } = input;
  if (isConnected || !schema) return undefined;
  if (answer.schemaFault) return fault(answer.schemaFault);
  if (value === null && nullable) return undefined;
  const kind = widgetKindOf(schema);
  const isInVault = kind === "secret" || kind === "credential";
  if (isInVault && !vault) return undefined;
  if (kind === "binary" || (kind === "variable" && value === undefined)) return fault("$connectionRequired");
  const { valueType } = factsOf(kind);
  if (valueType ? valueType !== valueTypeOf(value) : value === undefined) return { type: "typeError" };
  const vaultFault = isInVault && vaultFaultOf(kind, value, vault!);
  if (vaultFault) return fault(vaultFault);
  if (pathExists === false) return fault("$pathNotExists");
  return answer.valueFault ? fault(answer.valueFault) : undefined;
}

function fault(message: string): HandleRowError {
  return { type: "validationError", message };
}

/** Nothing for an unset value, which is of no type. */
export function valueTypeOf(value: unknown): ValueType | undefined {
  if (value === null) return "null";
  if (Array.isArray(value)) return "array";
  return value === undefined ? undefined : (typeof value as ValueType);
}
