import type { Readable, Writable } from "#/base/cell";
import type { HandleSurroundings } from "#/pages/flow/handles/handle-source";
import type { HandleInputFrom, HandleOutputFrom } from "#/pages/flow/model/handle-link";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import type { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import type { FoldedGroups, HandleEntries } from "./handle-entries";
import type { ShowSettings } from "./section-store";

export type Entries$ = Writable<HandleEntries | undefined>;

/** Where a section finds its handles, and what it may do with them. */
export interface HandleSectionSource {
  readonly role: HandleRole;
  /** The definitions of the block. Only an author changes them. */
  readonly defs$: Entries$;
  /** Handles that the node itself adds, while its block allows it: with any type, or with the one that it fixes. */
  readonly additional?: { readonly defs$: Entries$; readonly setting$: Readable<unknown> };
  /** The node's own values, as its manifest holds them. Without it, the definitions hold the values. */
  readonly inputsFrom$?: Writable<readonly HandleInputFrom[] | undefined>;
  /** The handles with links that lead somewhere. */
  readonly connected$: Readable<readonly string[]>;
  /** Only for what a slotflow takes: the handles whose values links bring to the slot that it fills. */
  readonly fed$?: Readable<readonly string[]>;
  /** Of a block whose language is fixed. */
  readonly executorName$?: Readable<string | undefined>;
  readonly showSettings$: Writable<ShowSettings | undefined>;
  readonly translations: PackageTranslations;
  readonly surroundings: HandleSurroundings;
  /** What the section remembered. */
  readonly uiState: unknown;
  readonly foldedGroups$?: Writable<FoldedGroups>;
  /** Only for the inputs that are added to a slot, beside those that it has. */
  readonly slotNodeId?: string;
  readonly slotHandleNames$?: Readable<readonly string[]>;
  /** Lets the links that name the handle follow. */
  readonly onDidRename?: (name: string, newName: string, isAdditional: boolean) => void;
  /** Takes away the links from the handle. */
  readonly onDidDelete?: (name: string, isAdditional: boolean) => void;
}

/** The handles that links feed. */
export function connectedHandles(links: readonly HandleOutputFrom[] | undefined): readonly string[] {
  return (links ?? []).flatMap(({ handle, from_node, from_flow }) =>
    from_node?.length || from_flow?.length ? handle : [],
  );
}
