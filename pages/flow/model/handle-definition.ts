/** A JSON schema as manifests hold it, with the system's own keys "ui:widget" and "ui:options". */
export type JsonSchema = Readonly<Record<string, unknown>>;

/** The languages in which a script of a block can be written. */
export type ScriptExecutor = "nodejs" | "python";

/** An output of a block or node. */
export interface OutputHandleDef {
  /** The handle's name. */
  readonly handle: string;
  /** Plain, or "%key%" for a text of the package's translations. */
  readonly description?: string;
  readonly json_schema?: JsonSchema;
  /** A name of the author's own for the type: only handles with the same one may be connected. */
  readonly kind?: string;
  readonly nullable?: boolean;
  readonly executor_name?: ScriptExecutor;
}

/** An input of a block or node, or one value of a value node. */
export interface InputHandleDef extends OutputHandleDef {
  /** The default, or the value itself in a value node. An absent one and null differ. */
  readonly value?: unknown;
  readonly schema_overrides?: unknown;
}

/** Heads the handles that follow it in a block's list, up to the next one. */
export interface HandleGroup {
  readonly group: string;
  /** Begins folded. */
  readonly collapsed?: boolean;
}

export function isHandleGroup(entry: object): entry is HandleGroup {
  return "group" in entry && typeof entry.group === "string";
}
