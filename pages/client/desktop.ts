/** True when the page runs inside the desktop application, whose bridge publishes this global. */
export const isDesktopApp = "desktopShell" in globalThis;
