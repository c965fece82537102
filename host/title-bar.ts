import type { Overlay } from "./shell/shell";

/** How Windows draws the window's buttons, so that they belong to the page. Whatever isn't "dark" is light. */
export const titleBarOverlayFor = (theme: string): Overlay =>
  theme === "dark"
    ? { height: 47, color: "#111213", symbolColor: "#f0f6fc" }
    : { height: 47, color: "#ffffff", symbolColor: "#252a2e" };
