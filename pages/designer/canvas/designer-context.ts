import { createContext, useContext } from "react";
import type { DesignerStore } from "#/pages/designer/core/designer-store";

export const DesignerContext = createContext<DesignerStore | undefined>(undefined);

/** The designer on whose canvas a view stands. */
export function useDesigner(): DesignerStore {
  const designer = useContext(DesignerContext);
  if (!designer) throw new Error("This view stands on no canvas");
  return designer;
}
