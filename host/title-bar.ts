import type { Overlay } from "./shell/shell";

export type Theme = "light" | "dark";

/** How Windows draws the window's buttons, so that they belong to the page. */
export const titleBarOverlayFor = (theme: Theme): Overlay =>
  theme === "dark"
    ? { height: 47, color: "#111213", symbolColor: "#f0f6fc" }
    : { height: 47, color: "#ffffff", symbolColor: "#252a2e" };
