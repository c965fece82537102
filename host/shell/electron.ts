import fs from "node:fs";
import path from "node:path";
import {
  app,
  autoUpdater,
  BrowserWindow,
  ipcMain,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
  Menu,
  protocol,
  session,
} from "electron";
import { EventEmitter } from "#/base/event-emitter";
import { sleep } from "#/base/sleep";
import { leadsToService } from "#/contracts/own-services";
import { browserFeatures, unwantedFeature } from "./browser-features";
import { electronDesktop } from "./electron-desktop";
import { electronSession } from "./electron-session";
import { ElectronWindow, menuOf } from "./electron-window";
import { pageFile, type Pages } from "./page-files";
import type { AppEvents, HostChannel, Menu as ApplicationMenu, Sender, Shell, ShellApp } from "./shell";

export interface ElectronShellOptions {
  readonly pages: Pages;
  /** Runs in every document, those of frames and of anybody too, before its own code. */
  readonly documentScript: string;
  /** A development server on this machine that answers the pages in place of their folder. */
  readonly developmentPort?: number | undefined;
  readonly userDataPath?: string | undefined;
  /** Windows stay hidden. */
  readonly headless?: boolean;
}

const pageScheme = "app";
const lastMomentMs = 2000;
/** The installer gives the same to its shortcuts. Windows then shows window and shortcut as one program. */
const windowsProgramId = "ai.zavik.desktop";

/** Call it while the main module runs: a scheme gets its privileges only before Electron is ready. */
export function createElectronShell(options: ElectronShellOptions): Shell {
  const { pages, documentScript, developmentPort, userDataPath, headless = false } = options;
  if (userDataPath) {
    fs.mkdirSync(userDataPath, { recursive: true }); // a folder that isn't there is refused
    app.setPath("userData", path.resolve(userDataPath));
  }
  if (process.platform === "win32" && app.isPackaged) app.setAppUserModelId(windowsProgramId);
  protocol.registerSchemesAsPrivileged([
    {
      scheme: pageScheme,
      privileges: {
        standard: true, // gives the pages an origin with storage of its own
        secure: true, // and the APIs of https pages
        supportFetchAPI: true,
        corsEnabled: true, // frames of no origin load what draws charts and diagrams
        stream: true,
        codeCache: true,
      },
    },
  ]);
  app.commandLine.appendSwitch("enable-features", browserFeatures);
  app.commandLine.appendSwitch("disable-features", unwantedFeature);
  // A document could name hosts to look up, and tell them so what it knows. It can't connect ahead to any: Electron only
  // tells the session that it would.
  app.commandLine.appendSwitch("blink-settings", "dnsPrefetchingEnabled=false");
  const developmentHost = `${pages.name}.localhost`;
  if (developmentPort !== undefined) {
    const rule = `MAP ${developmentHost}:80 127.0.0.1:${developmentPort}`;
    app.commandLine.appendSwitch("host-resolver-rules", rule);
  }
  const windows = new Map<number, ElectronWindow>();

  return {
    pageOrigin: developmentPort === undefined ? `${pageScheme}://${pages.name}` : `http://${developmentHost}`,
    app: new ElectronApp(pages, documentScript),
    session: electronSession,
    channel: electronChannel(windows),
    desktop: electronDesktop,
    async createWindow(windowOptions) {
      const window = new ElectronWindow(windowOptions, !headless);
      windows.set(window.id, window);
      window.on("closed", () => windows.delete(window.id));
      return window;
    },
    windows: () => [...windows.values()],
  };
}

class ElectronApp extends EventEmitter<AppEvents> implements ShellApp {
  readonly version = app.getVersion();
  readonly packaged = app.isPackaged;
  readonly platform = process.platform;
  readonly systemVersion = process.getSystemVersion();
  readonly shellVersion = process.versions.electron ?? "unknown";
  readonly argv = process.argv;
  readonly userDataPath = app.getPath("userData");
  readonly appDataPath = app.getPath("appData");
  readonly browserDataPath = app.getPath("sessionData");
  readonly resourcesPath = app.isPackaged ? process.resourcesPath : path.join(app.getAppPath(), "host/icons");
  readonly #pages: Pages;
  readonly #documentScript: string;

  constructor(pages: Pages, documentScript: string) {
    super();
    this.#pages = pages;
    this.#documentScript = documentScript;
    app.on("window-all-closed", () => this.emit("window-all-closed"));
    app.on("activate", () => this.emit("activate"));
    app.on("before-quit", () => this.emit("before-quit"));
    this.#followEnd();
    this.#guardCertificates();
    autoUpdater.on("before-quit-for-update", () => this.emit("before-quit-for-update"));
    app.on("second-instance", (_event, argv) => this.emit("second-instance", argv));
    app.on("open-url", (event, url) => {
      event.preventDefault();
      this.emit("open-url", url);
    });
  }

  /** Known once the application is ready. */
  get locale(): string {
    return app.getLocale();
  }

  async whenReady(): Promise<void> {
    await app.whenReady();
    session.defaultSession.setSpellCheckerEnabled(false); // else it fetches dictionaries
    session.defaultSession.registerPreloadScript({ type: "frame", filePath: this.#documentScript });
    if (protocol.isProtocolHandled(pageScheme)) return;
    protocol.handle(pageScheme, (request) => pageFile(this.#pages, request.url));
  }

  async requestSingleInstanceLock(): Promise<boolean> {
    return app.requestSingleInstanceLock();
  }

  setAsDefaultProtocolClient(scheme: string): void {
    if (app.isPackaged) {
      app.setAsDefaultProtocolClient(scheme);
      return;
    }
    if (process.platform !== "win32") return; // see openWithBrowser
    // From a checkout the program is Electron itself. A link has to find the same application with the same profile.
    const flags = process.argv.filter((argument) => argument.startsWith("--"));
    app.setAsDefaultProtocolClient(scheme, process.execPath, [path.resolve(app.getAppPath()), ...flags]);
  }

  setDockIcon(icon: string): void {
    app.dock?.setIcon(icon);
  }

  setMenus(menus: readonly ApplicationMenu[]): void {
    Menu.setApplicationMenu(menuOf(menus.map(({ label, items }) => ({ label, submenu: menuOf(items) }))));
  }

  quit(): void {
    app.quit();
  }

  /** Any host may ask for a certificate of the user's, and would get the first one at hand, with their name in it. */
  #guardCertificates(): void {
    app.on("select-client-certificate", (event, _page, place, _certificates, answer) => {
      // It may come as a host with its port alone.
      const address = place.includes("://") ? place : `https://${place}`;
      if (leadsToService(this.#pages.settings, address)) return;
      event.preventDefault();
      answer();
    });
  }

  /** Electron ends the process right after this event, and with it what is still being sent. */
  #followEnd(): void {
    app.once("will-quit", (event) => {
      const works: Promise<unknown>[] = [];
      this.emit("will-quit", { waitFor: (work) => void works.push(work) });
      if (works.length === 0) return;
      event.preventDefault();
      app.once("second-instance", () => app.relaunch()); // there is no window any more that could come forward
      void Promise.race([Promise.allSettled(works), sleep(lastMomentMs)]).then(() => app.quit());
    });
  }
}

function electronChannel(windows: ReadonlyMap<number, ElectronWindow>): HostChannel {
  const senderOf = ({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): Sender => ({
    windowId: BrowserWindow.fromWebContents(sender)?.id ?? 0,
    origin: senderFrame?.origin ?? "null",
    isMainFrame: senderFrame?.parent === null,
  });
  return {
    handle(name, answer) {
      ipcMain.handle(name, (event, value) => answer(value, senderOf(event)));
      return () => ipcMain.removeHandler(name);
    },
    onMessage(name, listener) {
      const receive = (event: IpcMainEvent, ...values: unknown[]) => listener(values, senderOf(event));
      ipcMain.on(name, receive);
      return () => void ipcMain.off(name, receive);
    },
    send(windowId, name, ...values) {
      for (const window of windows.values()) {
        if (windowId === undefined || window.id === windowId) window.native.webContents.send(name, ...values);
      }
    },
  };
}
