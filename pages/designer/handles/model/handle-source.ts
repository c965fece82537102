import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import type { JsonSchema, OutputHandleDef } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import type { SchemaAnswer, SchemaQuestion } from "#/pages/flow/model/schema-check/check-by-schema";
import type { PathRecord } from "./path-change";
import type { VaultContents } from "./vault-fault";

/** What a handle's definition says of its type. */
export interface HandleType {
  readonly schema$: Writable<JsonSchema | undefined>;
  readonly nullable$: Writable<boolean>;
  /** A name of the author's own for the type. */
  readonly kind$: Writable<string | undefined>;
}

/** One handle as the list that shows it knows it: cells over a manifest, and over what the list remembers. */
export interface HandleSource extends HandleType {
  readonly name: string;
  readonly role: HandleRole;
  /** For an additional handle: the setting of its block, which may fix the type. */
  readonly restriction$?: Readable<unknown>;
  /** Outputs have none, nor the two that belong to it. */
  readonly value$?: Writable<unknown>;
  readonly schemaOverrides$?: Writable<readonly unknown[] | undefined>;
  readonly isConnected$?: Readable<boolean>;
  readonly collapsed$?: Writable<PathRecord<boolean>>;
  readonly height$?: Writable<PathRecord<number>>;
}

/** What all handles of a designer share. */
export interface HandleSurroundings {
  readonly language$: Readable<string>;
  /** Absent where there is no vault: there, nobody can tell what is in it. */
  readonly vault?: VaultContents;
  /** Whether files and folders are there, as far as they have been looked for. */
  readonly pathExists$: Writable<PathRecord<boolean>>;
  checkPathExists(path: string): Promise<boolean>;
  checkBySchema(question: SchemaQuestion): Promise<SchemaAnswer>;
}

/** The type that counts: the one that the block fixes, which nobody can change here, or else the handle's own. */
export function typeOfHandle(
  source: HandleSource,
): HandleType & { readonly isRestricted$: Readable<boolean> } {
  const fixed$ = derive(() => {
    const restriction = source.restriction$?.value;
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
    schema$: choose(source.schema$, (fixed) => fixed.json_schema),
    nullable$: choose(source.nullable$, (fixed) => fixed.nullable ?? false),
    kind$: choose(source.kind$, (fixed) => fixed.kind),
  };
}

/** A cell for what nobody keeps. */
export function ownCell<T>(value: T): Writable<T> {
  return cell(value, equalData);
}
