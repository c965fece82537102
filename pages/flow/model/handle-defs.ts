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
