import { cell, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { type HandleGroup, type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import { customWidgetsLast } from "#/pages/flow/model/handle-defs";
import type { HandleIndexId, HandleIndexRef } from "#/pages/flow/model/handle-list";

/** The names of folded groups, each with true, as the layout keeps them. */
export type FoldedGroups = Readonly<Record<string, true>>;

/** A list of handles as manifests hold it, with the headings of its groups. */
export type HandleEntries = readonly (InputHandleDef | HandleGroup)[];
type Entry = HandleEntries[number];

export function isMeant(entry: Entry, ref: HandleIndexRef): boolean {
  const wanted = typeof ref === "string" ? { handle: ref } : ref;
  return isHandleGroup(entry)
    ? "group" in wanted && wanted.group === entry.group
    : "handle" in wanted && wanted.handle === entry.handle;
}

export function handlesOf(entries: HandleEntries | undefined): readonly InputHandleDef[] {
  return (entries ?? []).filter((entry) => !isHandleGroup(entry)) as readonly InputHandleDef[];
}

export function groupsOf(entries: HandleEntries | undefined): readonly string[] {
  return (entries ?? []).flatMap((entry) => (isHandleGroup(entry) ? entry.group : []));
}

/** Which groups are folded of the handles that a block takes and gives. Several sections may show the same. */
export type FoldedSides = Readonly<Record<"input" | "output", Writable<FoldedGroups>>>;

/** Those of a block's manifest at first. */
export function foldedSides(
  defs: { readonly [Key in "inputs_def" | "outputs_def"]: Readable<HandleEntries | undefined> } | undefined,
): FoldedSides {
  return {
    input: cell(foldedAtFirst(defs?.inputs_def.peek()), equalData),
    output: cell(foldedAtFirst(defs?.outputs_def.peek()), equalData),
  };
}

/** A group may begin folded. */
export function foldedAtFirst(entries: HandleEntries | undefined): FoldedGroups {
  const folded = (entries ?? []).flatMap((entry) =>
    isHandleGroup(entry) && entry.collapsed ? entry.group : [],
  );
  return Object.fromEntries(folded.map((group) => [group, true]));
}

export function toIndexId(entry: Entry): HandleIndexId {
  return isHandleGroup(entry) ? `g:${entry.group}` : `h:${entry.handle}`;
}

/** A new handle stands before the first heading. */
export function withNewHandle(entries: HandleEntries, def: InputHandleDef): HandleEntries {
  const firstGroup = entries.findIndex(isHandleGroup);
  return entries.toSpliced(firstGroup < 0 ? entries.length : firstGroup, 0, def);
}

/** A handle that was dropped here stands after the entry on which it was dropped. */
export function withDroppedHandle(
  entries: HandleEntries,
  def: InputHandleDef,
  anchor: HandleIndexRef | undefined,
  atStart: boolean,
): HandleEntries {
  const index = anchor === undefined ? -1 : entries.findIndex((entry) => isMeant(entry, anchor));
  const end = atStart ? 0 : entries.length;
  return entries.toSpliced(index < 0 ? end : index + 1, 0, def);
}

/** Puts an entry at an index among those that show in the list: handles with a section of their own come last. */
export function moveEntry(entries: HandleEntries, ref: HandleIndexRef, index: number): HandleEntries {
  const ordered = customWidgetsLast(entries);
  const from = ordered.findIndex((entry) => isMeant(entry, ref));
  return from < 0 ? entries : ordered.toSpliced(from, 1).toSpliced(index, 0, ordered[from]!);
}
