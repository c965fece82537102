import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import type { ReactiveMap } from "#/base/reactive-map";
import type { JsonSchema, OutputHandleDef } from "../model/handle-definition";
import type { HandleRole } from "../model/handle-list";
import type { SchemaAnswer, SchemaQuestion } from "../model/schema-check/check-by-schema";
import type { PathRecord } from "./path-change";
import type { RowRoom } from "./row-room";
import type { VaultContents } from "./vault-fault";

/** What a handle's definition says of its type. */
interface HandleType {
  readonly schema$: Writable<JsonSchema | undefined>;
  readonly nullable$: Writable<boolean>;
  /** A name of the author's own for the type. */
  readonly kind$: Writable<string | undefined>;
}

/**
 * One handle as the list that shows it knows it: cells over a manifest, and over what the list remembers. Whatever is
 * absent has no place in that list, and views leave it out.
 */
export interface HandleSource extends HandleType {
  readonly role: HandleRole;
  /** Which kinds it can be of. */
  readonly kindRule: "input" | "output" | "valueNode";
  /** Packages may bring the editor of its value. */
  readonly takesPackageWidgets?: boolean;
  /** The side of the node on which others connect it. */
  readonly dotSide?: "in" | "out";
  /** Of a slot: its type and name are the slot's. */
  readonly slotNodeId?: string;
  /** Only for a handle that the node adds to those of its block: the block's setting, which may fix the type. */
  readonly restriction$?: Readable<unknown>;
  readonly description$?: Writable<string | undefined>;
  /** The same as people see it. */
  readonly displayDescription$?: Readable<string | undefined>;
  /** Writable where the block doesn't say in which language its script is. */
  readonly executorName$?: Readable<string | undefined> | Writable<string | undefined>;
  readonly isSettingsOpen$?: Writable<boolean>;

  /** Outputs have none, nor what follows. */
  readonly value$?: Writable<unknown>;
  /** That of the block, which a node's own value replaces. */
  readonly defaultValue$?: Readable<unknown>;
  readonly schemaOverrides$?: Writable<readonly unknown[] | undefined>;
  readonly serializeForCache$?: Writable<boolean>;
  readonly isConnected$?: Readable<boolean>;
  /** Whether a link brings the value. Without it, `isConnected$` tells that. */
  readonly isFed$?: Readable<boolean>;

  readonly collapsed$?: Writable<PathRecord<boolean>>;
  readonly height$?: Writable<PathRecord<number>>;
}

/** Whether the node adds the handle to those of its block. */
export function isAdditional(row: { readonly isAdditional: boolean }): boolean {
  return row.isAdditional;
}

/** What all handles of a designer share, and those of a node. */
export interface HandleSurroundings {
  /** Absent for a handle by itself. */
  readonly rowRoom?: RowRoom;
  readonly language$: Readable<string>;
  /** Absent where there is no vault: there, nobody can tell what is in it. */
  readonly vault?: VaultContents;
  /** Whether files and folders are there, as far as they have been looked for. */
  readonly pathExists: ReactiveMap<string, boolean>;
  checkPathExists(path: string): Promise<boolean>;
  checkBySchema(question: SchemaQuestion): Promise<SchemaAnswer>;
}

/** The type that counts: the one that the block fixes, which nobody can change here, or else the handle's own. */
export function typeOfHandle(
  source: HandleSource,
): HandleType & { readonly isRestricted$: Readable<boolean> } {
  const { restriction$, schema$, nullable$, kind$ } = source;
  if (!restriction$) return { schema$, nullable$, kind$, isRestricted$: no$ };
  const fixed$ = derive(() => {
    const restriction = restriction$.value;
    return isRecord(restriction) ? (restriction as Partial<OutputHandleDef>) : undefined;
  });
  const choose = <T>(own$: Writable<T>, read: (fixed: Partial<OutputHandleDef>) => T) =>
    deriveWritable(
      () => (fixed$.value ? read(fixed$.value) : own$.value),
      (value) => {
        if (!fixed$.peek()) own$.set(value);
      },
      equalData,
    );
  return {
    isRestricted$: derive(() => fixed$.value !== undefined),
    schema$: choose(schema$, (fixed) => fixed.json_schema),
    nullable$: choose(nullable$, (fixed) => fixed.nullable ?? false),
    kind$: choose(kind$, (fixed) => fixed.kind),
  };
}

// What never changes is the same for all handles: a node may have hundreds.
export const no$: Readable<boolean> = cell(false);
export const absent$: Readable<undefined> = cell(undefined);

/** A cell for what nobody keeps. */
export function ownCell<T>(value: T): Writable<T> {
  return cell(value, equalData);
}
