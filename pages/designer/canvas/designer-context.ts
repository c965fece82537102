import { createContext, useContext } from "react";
import type { TaskBlockDesigner } from "#/pages/designer/blocks/task-block-designer";
import { DesignerStore } from "#/pages/designer/core/designer-store";

export type AnyDesigner = DesignerStore | TaskBlockDesigner;

export const DesignerContext = createContext<AnyDesigner | undefined>(undefined);

/** The designer on whose canvas a view stands: that of a flow, or that of a task block by itself. */
export function useAnyDesigner(): AnyDesigner {
  const designer = useContext(DesignerContext);
  if (!designer) throw new Error("This view stands on no canvas");
  return designer;
}

/** The same for views that only stand on the canvas of a flow. */
export function useDesigner(): DesignerStore {
  const designer = useAnyDesigner();
  if (!(designer instanceof DesignerStore)) throw new Error("This view belongs to a flow");
  return designer;
}
