import type { PartialOptions } from "overlayscrollbars";
import { OverlayScrollbarsComponent, type OverlayScrollbarsComponentProps } from "overlayscrollbars-react";
import "overlayscrollbars/overlayscrollbars.css";
import { createContext, type ReactNode, useContext, useMemo } from "react";
import { useDarkMode } from "./theme-context";

const ScrollbarOptions = createContext<PartialOptions>({});

/** Gives the scroll areas inside it bars that follow the theme and hide when the pointer leaves. */
export function OverlayScrollbarOptionsProvider({ children }: { children: ReactNode }) {
  const darkMode = useDarkMode();
  const options = useMemo<PartialOptions>(
    () => ({
      overflow: { x: "hidden" },
      // The bars' themes are named after their own colour.
      scrollbars: {
        theme: darkMode ? "os-theme-light" : "os-theme-dark",
        autoHide: "leave",
        autoHideDelay: 300,
      },
    }),
    [darkMode],
  );
  return <ScrollbarOptions value={options}>{children}</ScrollbarOptions>;
}

/** A scroll area with bars that lie over its content. */
export function OverlayScrollbar(props: Omit<OverlayScrollbarsComponentProps, "options" | "defer">) {
  return <OverlayScrollbarsComponent {...props} options={useContext(ScrollbarOptions)} defer />;
}
