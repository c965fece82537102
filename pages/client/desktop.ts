/** True when the page runs inside the desktop application, whose bridge publishes this global. */
export const isDesktopApp = "desktopShell" in globalThis;

/** Where the system draws the window's own buttons over the page. */
export const windowButtons: "left" | "right" | "none" = !isDesktopApp
  ? "none"
  : /Mac/.test(navigator.platform)
    ? "left"
    : /Win/.test(navigator.platform)
      ? "right"
      : "none";
