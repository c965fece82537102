import { derive, type Readable } from "#/base/cell";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { equalData, sameItems } from "#/base/equality";
import { oncePerObject } from "#/base/once-per-object";
import { filterPreserving } from "#/base/preserving";
import {
  type HandleGroup,
  type InputHandleDef,
  isHandleGroup,
  type OutputHandleDef,
} from "../handle-definition";
import type { PackageTranslations } from "../translations/package-translations";

type Defs<Def> = Readable<readonly Def[] | undefined>;

/** The inputs and outputs of a block, in the forms in which others need them. */
export interface BlockHandles {
  readonly inputHandleDefs: Defs<InputHandleDef>;
  readonly outputHandleDefs: Defs<OutputHandleDef>;
  /** With the groups, and with the descriptions that people see. */
  readonly displayInputHandleDefs: Defs<InputHandleDef | HandleGroup>;
  readonly displayOutputHandleDefs: Defs<OutputHandleDef | HandleGroup>;
}

export function blockHandles(
  inputs$: Defs<InputHandleDef | HandleGroup>,
  outputs$: Defs<OutputHandleDef | HandleGroup>,
  translations: PackageTranslations,
): BlockHandles {
  return {
    inputHandleDefs: derive(() => withoutHandleGroups(inputs$.value), equalData),
    outputHandleDefs: derive(() => withoutHandleGroups(outputs$.value), equalData),
    displayInputHandleDefs: derive(() => translations.displayHandleDefs(inputs$.value)),
    displayOutputHandleDefs: derive(() => translations.displayHandleDefs(outputs$.value)),
  };
}

function withoutHandleGroups<Def extends OutputHandleDef>(
  defs: readonly (Def | HandleGroup)[] | undefined,
): readonly Def[] | undefined {
  return filterPreserving(defs, (def) => !isHandleGroup(def)) as readonly Def[] | undefined;
}

/** For one list of names that thousands of links are held against. */
export const nameSetOf = oncePerObject((names: readonly string[]): ReadonlySet<string> => new Set(names));

const defsByName = oncePerObject(
  (defs: readonly OutputHandleDef[]) => new Map(defs.toReversed().map((def) => [def.handle, def])),
);

/** The handle of a name; of two the first. */
export const defNamed = (defs: readonly OutputHandleDef[] | undefined, handle: string) =>
  defs && defsByName(defs).get(handle);

/** Tells of a change only when handles come, go, move or get another name. */
export function handleNames$(defs$: Defs<{ readonly handle: string }>): Readable<readonly string[]> {
  return derive(() => defs$.value?.map(({ handle }) => handle) ?? emptyFrozenArray, sameItems);
}
