/*
 * Runs the Windows updater against a fake shell: paths and version come from that shell, requests
 * go through Node's own http, and an installation is only noted.
 */
import { readFileSync, writeFileSync } from "node:fs";
import http from "node:http";
import path from "node:path";
import { NsisUpdater } from "electron-updater";
import { ElectronHttpExecutor } from "electron-updater/out/electronHttpExecutor";
import type { FakeShell } from "#/host/shell/fake";

/** The updater that Windows uses, in plain Node. In place of an installation it notes what would be installed. */
export class NodeUpdater extends NsisUpdater {
  readonly #shell: FakeShell;
  installed: string | undefined;

  constructor(shell: FakeShell) {
    const { userDataPath, version } = shell.app;
    const appUpdateConfigPath = path.join(userDataPath, "app-update.yml");
    // Written before super is called, so the file is there whenever the updater reads its
    // configuration.
    writeFileSync(appUpdateConfigPath, "updaterCacheDirName: updates\n");
    super(null, {
      name: "Zavik AI",
      version,
      isPackaged: true,
      appUpdateConfigPath,
      userDataPath,
      baseCachePath: userDataPath,
      whenReady: async () => {},
      relaunch() {},
      quit() {},
      onQuit() {},
    });
    this.#shell = shell;
    const httpExecutor = new ElectronHttpExecutor();
    httpExecutor.createRequest = (options: http.RequestOptions, answer) =>
      http.request(options, answer) as unknown as Electron.ClientRequest;
    Object.assign(this, { httpExecutor, _testOnlyOptions: { platform: "win32" } });
  }

  override quitAndInstall(): void {
    // Latin1 turns each byte into one character, so this keeps the first 20 bytes of the file. The
    // installer must have been downloaded by now, as its path is taken for granted.
    this.installed = readFileSync(this.installerPath!, "latin1").slice(0, 20);
    this.#shell.app.emit("before-quit-for-update");
    this.#shell.app.quit();
  }
}
