import type { JsonSchema } from "#/pages/flow/model/handle-definition";

/** A way to connect what is added. */
export interface QuickPickHandle {
  readonly name: string;
  readonly description?: string | undefined;
  readonly json_schema?: JsonSchema | undefined;
}

/** Something that can be added to a flow, or the heading of those below it. */
export interface QuickPickItem {
  readonly type: "scriptlet" | "value" | "condition" | "slot" | "comment" | "block" | "divider";
  readonly label: string;
  /** More words by which it is found. */
  readonly detail?: string | undefined;
  readonly description?: string | undefined;
  readonly icon?: string | undefined;
  /** The language of a script, or the path of a block. */
  readonly data?: string;
  readonly handles?: readonly QuickPickHandle[] | undefined;
}
