import { createContext } from "react";
import { lazyModule } from "#/pages/kit/lazy-module";
import { copySources } from "./copy-formulas";

/** What sets formulas, once it is there. */
export const useTypesetter = lazyModule(() => {
  document.addEventListener("copy", copySources);
  return import("./typesetter");
});

/** The same for the formulas of a text, when it is that text's turn: thousands may have waited for it. */
export const TypesetterContext = createContext<ReturnType<typeof useTypesetter>>(undefined);
