import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { HandleIndexRef } from "#/pages/flow/model/handle-list";
import type { PackageTranslations } from "#/pages/flow/model/translations/package-translations";

/** Where a dragged handle comes to stand: after an entry, or else at the end. */
export interface DropPlace {
  readonly anchor?: HandleIndexRef;
  readonly atStart?: boolean;
}

/** A list of handles from which, and onto which, others can be dragged. */
export interface HandleCarrier {
  readonly translations: PackageTranslations;
  /** All that another list needs to define the same handle. */
  grabHandle(name: string): InputHandleDef | undefined;
  /** Defines a handle like one of another list, and answers its name. */
  dropHandle(dragged: InputHandleDef, from: PackageTranslations, place?: DropPlace): string | undefined;
}
