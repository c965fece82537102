/*
 * Connects the parts of the picker: one cell with the current choice, and the callbacks that pick.
 * `PackagePicker` provides them, and its rows and the detail take them from `usePicking`.
 */
import { createContext, useContext } from "react";
import type { Writable } from "#/base/cell";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";

/** What the picker shows in full: a package, or one of its blocks. */
export interface PackageChoice {
  readonly packageName: string;
  readonly version?: string;
  /**
   * Left out when the package itself is what is shown.
   */
  readonly blockName?: string;
}

/** What can be picked. */
export interface PickActions {
  readonly onPickPackage?: (found: PackageListItem) => void;
  readonly onPickBlock?: (block: BlockInfo) => void;
}

interface Picking extends PickActions {
  readonly shown$: Writable<PackageChoice | undefined>;
}

export const PickingContext = createContext<Picking | undefined>(undefined);

export function usePicking(): Picking {
  const picking = useContext(PickingContext);
  // The context's default is undefined, so use outside a picker fails here at once.
  if (!picking) throw new Error("PickingContext not found");
  return picking;
}
