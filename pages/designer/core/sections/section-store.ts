import type { Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import type { SectionType } from "../section-type";

/** One section of a node. Its node owns it, and remembers its look with its own place on the canvas. */
export interface SectionStore extends Disposable {
  readonly type: SectionType;
  /** Tells several sections of one type apart. */
  readonly id?: string;
  /** What is folded and how tall it is, as it is stored; nothing while all is as at first. */
  readonly uiState$: Readable<Readonly<Record<string, unknown>> | undefined>;
  readonly hasError$: Readable<boolean>;
}

/** The one settings panel that is open on a node: its own, or that of a handle. */
export type ShowSettings =
  | { readonly scope: "node" }
  | { readonly scope: "input" | "output" | "value" | "condition"; readonly handle: string }
  | { readonly scope: "slot"; readonly handle: string; readonly slotNodeId: string };
