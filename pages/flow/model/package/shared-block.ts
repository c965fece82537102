import type { Readable } from "#/base/cell";
import type { HandleGroup, InputHandleDef, OutputHandleDef } from "../handle-definition";
import type { BlockHandles } from "./block-handles";
import type { FlowMeta } from "./flow-meta";
import type { SlotflowMeta } from "./slotflow-meta";
import type { SubflowBlockMeta } from "./subflow-block-meta";
import type { TaskBlockMeta } from "./task-block-meta";

/** A block with a manifest of its own, which any flow can use. */
export type SharedBlockMeta = TaskBlockMeta | SubflowBlockMeta;

/** Whatever holds linked nodes. */
export type FlowLike = FlowMeta | SubflowBlockMeta | SlotflowMeta;

/** How a block is described to those who run it, wherever it lies. */
export interface BlockInfo {
  readonly type: "task" | "subflow";
  readonly packageId: string;
  readonly packageName: string;
  readonly packageVersion: string;
  readonly blockName: string;
  readonly blockResourceName: string;
  readonly title?: string;
  readonly description?: string;
  readonly icon?: string;
  readonly inputHandleDefs?: readonly (InputHandleDef | HandleGroup)[];
  readonly outputHandleDefs?: readonly (OutputHandleDef | HandleGroup)[];
}

/** What people see of a shared block. */
export interface SharedBlockFields extends BlockHandles {
  readonly title: Readable<string | undefined>;
  readonly description: Readable<string | undefined>;
  readonly icon: Readable<string | undefined>;
  /** English text for searching. */
  readonly detail: Readable<string>;
  readonly blockInfo: Readable<BlockInfo>;
}
