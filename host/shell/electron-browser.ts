import { randomUUID } from "node:crypto";
import { app, BrowserWindow, shell } from "electron";
import { sandboxed } from "./electron-window";

/**
 * Opens an address with the system's browser. A sign-in comes back from there by a link, which macOS and Linux bring only
 * to an installed program. For one that runs from a checkout a window of its own plays the browser, and catches the link.
 */
export async function openWithBrowser(url: string): Promise<void> {
  const scheme = new URL(url).searchParams.get("protocol");
  if (!scheme || app.isPackaged || process.platform === "win32") return shell.openExternal(url);

  // Each has cookies of its own, so that one can be somebody else after signing out.
  const window = new BrowserWindow({ webPreferences: { ...sandboxed, partition: randomUUID() } });
  const { session } = window.webContents;
  session.setPermissionCheckHandler(() => false); // else any page could use the camera, without a question
  session.setPermissionRequestHandler((_page, _permission, answer) => answer(false));
  window.webContents.on("will-navigate", (event) => {
    if (!event.url.startsWith(`${scheme}://`)) return;
    event.preventDefault();
    setImmediate(() => window.close());
    app.emit("open-url", event, event.url);
  });
  // Not awaited: a system's browser doesn't tell either whether the page loads.
  window.loadURL(url).catch(() => {});
}
