import type { CallableEvent } from "#/base/callable-event";
import type { Readable } from "#/base/cell";

/**
 * What somebody may do with a list of handles: an author changes the definitions, a user sets values and defines a
 * node's own extra handles, a guest only looks.
 */
export type HandleRole = "author" | "user" | "guest";

/** Names one entry of a list of handles. A plain text names a handle. */
export type HandleIndexRef = string | { readonly handle: string } | { readonly group: string };

/** The same as one text, which rows carry in the page: "h:" and a handle, or "g:" and a group. */
export type HandleIndexId = `h:${string}` | `g:${string}`;

/**
 * A list of handles as people edit it: the inputs or outputs of a node, the cases of a condition, the ends of a subflow,
 * the fields of a run form. Rows, cards, groups and dragging know this interface only.
 */
export interface HandleList<Row extends object> {
  readonly role: HandleRole;
  readonly $: {
    /** In the order in which they show. A text is the name of a group that heads the rows after it. */
    readonly handles: Readable<readonly (Row | string)[]>;
    /** The names in use, of handles without a row too. A new name must differ from all of them. */
    readonly allHandleNames: Readable<readonly string[]>;
    /** Whether extra handles can be defined here, beside those of the block. Absent where there are never any. */
    readonly takesAdditional?: Readable<boolean>;
  };
  /** Tells the new order after entries have come, gone, moved or been renamed, once an operation. */
  readonly onDidHandleIndexChange: CallableEvent<readonly HandleIndexId[]>;

  /** Adds a handle with a free name; among the node's own extra handles when `additional` is set. */
  addNewHandle(additional?: boolean): void;
  /** Answers false, and changes nothing, when the new name is taken. */
  renameHandle(name: string, newName: string): boolean;
  deleteHandle(name: string): void;
  /** Puts an entry at an index among those that show. */
  moveHandle(entry: HandleIndexRef, index: number): void;
  /** Settings that are open don't travel with their row. */
  onDragStart(name: string): void;
}

/** What all lists of handles have in common, whatever their rows are and however they get new ones. */
export type AnyHandleList = Omit<HandleList<object>, "addNewHandle">;

/** A list whose handles can stand under headings. */
export interface GroupedHandleList<Row extends object> extends HandleList<Row> {
  readonly $: HandleList<Row>["$"] & {
    readonly allGroupNames: Readable<readonly string[]>;
    /** The names of handles with links. */
    readonly connected: Readable<ReadonlySet<string>>;
    /** The groups that are folded. */
    readonly groupCollapsed: Readable<ReadonlySet<string>>;
  };
  readonly canEditGroups: boolean;
  /** Moves a handle to the end, under a new heading. */
  addGroup(handle: string): void;
  /** Removes the heading; its handles stay. */
  deleteGroup(group: string): void;
  renameGroup(group: string, newName: string): void;
  toggleGroup(group: string): void;
}
