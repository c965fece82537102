/** True when the page runs inside the desktop application, whose bridge publishes this global. */
export const isDesktopApp = "desktopShell" in globalThis;

/** Where the system draws the window's own buttons over the page. */
export const windowButtons = sideOfWindowButtons();

function sideOfWindowButtons(): "left" | "right" | "none" {
  if (!isDesktopApp) return "none";
  if (/Mac/.test(navigator.platform)) return "left";
  return /Win/.test(navigator.platform) ? "right" : "none";
}
