import { isWebAddress } from "#/base/web-address";
import { ConnectionService } from "#/channel/connection-service";
import { type HostActions, hostServiceId } from "#/contracts/host/host-actions";
import { isOpenable } from "./openable-file";
import type { Shell } from "./shell/shell";
import { isOnThisMachine } from "./this-machine";
import { type Theme, titleBarOverlayFor } from "./title-bar";
import type { WindowTheme } from "./window-theme";

/** Does for the pages what only the host can do. */
export class HostService extends ConnectionService implements HostActions {
  readonly #shell: Shell;
  readonly #savedPaths: ReadonlySet<string>;
  readonly #windowTheme: Pick<WindowTheme, "save">;
  #theme: Theme | undefined;

  /** `savedPaths` are the files that this run has saved for the user. */
  constructor(shell: Shell, savedPaths: ReadonlySet<string>, windowTheme: Pick<WindowTheme, "save">) {
    super(hostServiceId);
    this.#shell = shell;
    this.#savedPaths = savedPaths;
    this.#windowTheme = windowTheme;
  }

  async openExternal(url: string): Promise<void> {
    const { href, protocol } = new URL(url);
    if (!isWebAddress(href)) throw new Error(`Unsupported external URL protocol: ${protocol}`);
    await this.#shell.desktop.openExternal(href);
  }

  async openPath(path: string): Promise<void> {
    this.#refuseOtherMachines(path);
    const { app, desktop } = this.#shell;
    if (await isOpenable(path, app.platform)) await desktop.openPath(path);
    else desktop.showItemInFolder(path);
  }

  async showItemInFolder(path: string): Promise<void> {
    this.#refuseOtherMachines(path);
    this.#shell.desktop.showItemInFolder(path);
  }

  selectFolder(title: string): Promise<string | undefined> {
    return this.#shell.desktop.folderDialog(title);
  }

  async copyPath(path: string): Promise<void> {
    await this.#shell.desktop.writeText(path);
  }

  async setWindowsTheme(theme: string): Promise<void> {
    const next = theme === "dark" ? "dark" : "light";
    await this.#windowTheme.save(next);
    const windows = this.#shell.windows();
    if (this.#shell.app.platform !== "win32" || windows.length === 0 || next === this.#theme) return;
    for (const window of windows) window.setOverlay(titleBarOverlayFor(next));
    this.#theme = next;
  }

  #refuseOtherMachines(path: string): void {
    if (!isOnThisMachine(path) && !this.#savedPaths.has(path))
      throw new Error("A page can't open files of other machines");
  }
}
