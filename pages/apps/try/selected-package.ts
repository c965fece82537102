import { createContext, useContext } from "react";

interface SelectedPackage {
  /** Its name; an empty one while there is none. */
  readonly selected: string;
  readonly select: (packageName: string) => void;
}

export const SelectedPackageContext = createContext<SelectedPackage>({ selected: "", select: () => {} });

export const useSelectedPackage = (): SelectedPackage => useContext(SelectedPackageContext);
