import { derive, type Readable } from "#/base/cell";
import { equalData, sameItems } from "#/base/equality";
import { filterPreserving } from "#/base/preserving";
import {
  type HandleGroup,
  type InputHandleDef,
  isHandleGroup,
  type OutputHandleDef,
} from "../handle-definition";
import { handleNamesOf } from "../handle-defs";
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

/** Tells of a change only when handles come, go, move or get another name. */
export function handleNames$(defs$: Defs<{ readonly handle: string }>): Readable<readonly string[]> {
  return derive(() => handleNamesOf(defs$.value), sameItems);
}
