import type { Readable, Writable } from "#/base/cell";
import type { ConditionExpressions } from "#/pages/flow/handles/condition-expressions";
import type { HandleList } from "#/pages/flow/model/handle-list";
import type { EdgeKind } from "./edge-kind";

/** One case of a condition node: an output, and what must hold for data to leave through it. */
export interface ConditionCase {
  readonly name: string;
  readonly description$: Writable<string | undefined>;
  /** The same as people see it. */
  readonly displayDescription$: Readable<string | undefined>;
  readonly isSettingsOpen$: Writable<boolean>;
  /** A link leads from it. */
  readonly isConnected$: Readable<boolean>;
  /** What flows through it. */
  readonly edgeKind$: Readable<EdgeKind>;
  /** Absent for the default, which gets what no other case takes. */
  readonly test?: {
    readonly logical$: Writable<"AND" | "OR" | undefined>;
    readonly expressions: ConditionExpressions;
    readonly collapsed$: Writable<boolean>;
  };
}

/** The cases of a condition node, the default last. */
export interface ConditionList extends Omit<HandleList<ConditionCase>, "addNewHandle"> {
  /** Adds a case after another one, or at the end. */
  addNewHandle(after?: string): void;
  toggleDefaultHandle(): void;
}
