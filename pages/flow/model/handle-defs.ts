import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { firstByKey } from "#/base/first-by-key";
import { oncePerObject } from "#/base/once-per-object";
import { type HandleGroup, isHandleGroup, type JsonSchema, type OutputHandleDef } from "./handle-definition";
import { isCustomWidgetSchema } from "./widget-kind";

type Entries<Def> = readonly (Def | HandleGroup)[];

/** A new handle takes what the last one before the groups takes; an editor that a package brings isn't passed on. */
export function schemaOfNewHandle(defs: Entries<OutputHandleDef> = []): JsonSchema {
  const firstGroup = defs.findIndex(isHandleGroup);
  const ungrouped = (firstGroup < 0 ? defs : defs.slice(0, firstGroup)) as readonly OutputHandleDef[];
  return (
    ungrouped.findLast((def) => def.json_schema && !isCustomWidgetSchema(def.json_schema))?.json_schema ?? {}
  );
}

/** Handles whose editor a package brings have cards of their own, below the list. */
export function customWidgetsLast<Def extends OutputHandleDef>(defs: Entries<Def>): Entries<Def> {
  const isCustom = (def: Def | HandleGroup) => !isHandleGroup(def) && isCustomWidgetSchema(def.json_schema);
  return [...defs.filter((def) => !isCustom(def)), ...defs.filter(isCustom)];
}

type NamedHandles = readonly { readonly handle: string }[];

// The lists of a block are the same for all nodes that run it, and thousands of links may look for their ends there.
const namesIn = oncePerObject((defs: NamedHandles) => defs.map(({ handle }) => handle));
const setOf = oncePerObject((names: readonly string[]) => new Set(names));
const byName = oncePerObject((defs: NamedHandles) => firstByKey(defs, ({ handle }) => handle));

export function handleNamesOf(defs: NamedHandles | undefined): readonly string[] {
  return defs ? namesIn(defs) : emptyFrozenArray;
}

export function includesName(names: readonly string[], name: string): boolean {
  return setOf(names).has(name);
}

/** Of two with the same name the first counts. */
export function findHandle<Def extends NamedHandles[number]>(
  defs: readonly Def[] | undefined,
  name: string,
): Def | undefined {
  return defs && (byName(defs).get(name) as Def | undefined);
}
