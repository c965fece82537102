import { batch, type Readable, type Writable } from "#/base/cell";
import { listOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
import type { HandleRole } from "../model/handle-list";
import { changeEntryPaths, changeRecordPaths, type PathChange, type PathRecord } from "./path-change";
import type { RowRoom } from "./row-room";
import type { VaultContents } from "./vault-fault";

/** What the positions of one handle's value share: who may do what, and the cells behind them. */
export interface HandleContext {
  readonly role: HandleRole;
  /** Of an additional handle: whether its block fixes what it takes. */
  readonly isRestricted$: Readable<boolean>;
  readonly schema$: Writable<JsonSchema | undefined>;
  /** Whether the value may be left empty on purpose. */
  readonly nullable$: Writable<boolean>;
  /** Outputs hold no value. */
  readonly value$: Writable<unknown> | undefined;
  readonly defaultValue$: Readable<unknown> | undefined;
  readonly schemaOverrides$: Writable<readonly unknown[] | undefined>;
  readonly collapsed$: Writable<PathRecord<boolean>>;
  /** Heights of text areas, in pixels. */
  readonly height$: Writable<PathRecord<number>>;
  readonly rowRoom: RowRoom;
  readonly vault: VaultContents | undefined;
  /** Whether the handle's settings show, for an author. Absent where it has none. */
  readonly isSettingsOpen$: Writable<boolean> | undefined;
}

export function canEditValue({ role }: HandleContext): boolean {
  return role !== "guest";
}

/** Reads a cell, so derive it. */
export function canEditSchema({ role, isRestricted$ }: HandleContext): boolean {
  return role === "author" && !isRestricted$.value;
}

/** Reads a cell. People write manifests too, so it may hold anything. */
export function overridesOf(context: HandleContext): readonly unknown[] {
  return listOf(context.schemaOverrides$.value);
}

/** An empty list leaves no trace in the manifest. */
export function setOverrides(context: HandleContext, entries: readonly unknown[]): void {
  context.schemaOverrides$.set(entries.length > 0 ? entries : undefined);
}

/** Lets everything that belongs to positions of a value go where these go. */
export function changePaths(context: HandleContext, change: PathChange, viewChange = change): void {
  batch(() => {
    setOverrides(context, changeEntryPaths(overridesOf(context), change));
    changeView(context, viewChange);
  });
}

/** The same for what is only remembered of positions. */
export function changeView({ collapsed$, height$ }: HandleContext, change: PathChange): void {
  collapsed$.set(changeRecordPaths(collapsed$.peek(), change));
  height$.set(changeRecordPaths(height$.peek(), change));
}
