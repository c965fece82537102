import fs from "node:fs";
import path from "node:path";
import {
  app,
  autoUpdater,
  BrowserWindow,
  clipboard,
  ClipboardItem,
  dialog,
  ipcMain,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
  Menu,
  nativeImage,
  nativeTheme,
  protocol,
  safeStorage,
  session,
  shell,
  systemPreferences,
  Tray,
} from "electron";
import { EventEmitter } from "#/base/event-emitter";
import { isTurnedPhoto } from "#/base/saved-media/image-signature";
import { isWebAddress } from "#/base/web-address";
import { openWithBrowser } from "./electron-browser";
import { ElectronWindow, menuOf } from "./electron-window";
import { pageFile, type Pages } from "./page-files";
import type {
  AppEvents,
  Desktop,
  HostChannel,
  Menu as ApplicationMenu,
  PermissionRequest,
  Sender,
  Shell,
  ShellApp,
  ShellSession,
} from "./shell";

export interface ElectronShellOptions {
  readonly pages: Pages;
  /** A development server on this machine that answers the pages in place of their folder. */
  readonly developmentPort?: number | undefined;
  readonly userDataPath?: string | undefined;
  /** Windows stay hidden. */
  readonly headless?: boolean;
}

const pageScheme = "app";

/** Call it while the main module runs: a scheme gets its privileges only before Electron is ready. */
export function createElectronShell(options: ElectronShellOptions): Shell {
  const { pages, developmentPort, userDataPath, headless = false } = options;
  if (userDataPath) {
    fs.mkdirSync(userDataPath, { recursive: true }); // a folder that isn't there is refused
    app.setPath("userData", path.resolve(userDataPath));
  }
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
  const developmentHost = `${pages.name}.localhost`;
  if (developmentPort !== undefined) {
    const rule = `MAP ${developmentHost}:80 127.0.0.1:${developmentPort}`;
    app.commandLine.appendSwitch("host-resolver-rules", rule);
  }
  const windows = new Map<number, ElectronWindow>();

  return {
    pageOrigin: developmentPort === undefined ? `${pageScheme}://${pages.name}` : `http://${developmentHost}`,
    app: new ElectronApp(pages),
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
  readonly resourcesPath = app.isPackaged ? process.resourcesPath : path.join(app.getAppPath(), "host/icons");
  readonly #pages: Pages;

  constructor(pages: Pages) {
    super();
    this.#pages = pages;
    app.on("window-all-closed", () => this.emit("window-all-closed"));
    app.on("activate", () => this.emit("activate"));
    app.on("before-quit", () => this.emit("before-quit"));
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
}

const sameSiteNames = {
  no_restriction: "None",
  lax: "Lax",
  strict: "Strict",
  unspecified: undefined,
} as const;

const electronSession: ShellSession = {
  async cookies() {
    const cookies = await session.defaultSession.cookies.get({});
    return cookies.map(({ name, value, domain = "", path: folder = "/", sameSite, ...rest }) => ({
      name,
      value,
      domain,
      path: folder,
      secure: !!rest.secure,
      httpOnly: !!rest.httpOnly,
      ...(sameSiteNames[sameSite] && { sameSite: sameSiteNames[sameSite] }),
      ...(rest.expirationDate && { expires: rest.expirationDate }),
    }));
  },
  clearCookies: () => session.defaultSession.clearStorageData({ storages: ["cookies"] }),
  flushCookies: () => session.defaultSession.cookies.flushStore(),
  flushStorage: async () => session.defaultSession.flushStorageData(),
  // Node's own fetch knows neither the system's proxy nor its certificates, but alone reads what an address itself holds.
  fetch: (url, { signal }) =>
    isWebAddress(url)
      ? session.defaultSession.fetch(url, { signal, credentials: "omit", cache: "no-store" })
      : fetch(url, { signal }),
  onHeadersReceived(addresses, rule) {
    if (addresses.length === 0) return; // an empty filter would match every address
    session.defaultSession.webRequest.onHeadersReceived({ urls: [...addresses] }, (details, answer) => {
      const { url, method, statusCode, responseHeaders = {} } = details;
      const change = rule({ url, method, status: statusCode, headers: responseHeaders });
      answer({
        ...(change && { responseHeaders: change.headers as Record<string, string[]> }),
        ...(change?.status && { statusLine: `HTTP/1.1 ${change.status}` }),
      });
    });
  },
  onPermissionRequest(grants) {
    const decide = (permission: string, url: string) =>
      URL.canParse(url) && grants({ permission, origin: originOf(url) } satisfies PermissionRequest);
    // Most parts of the browser first check, and ask only when the check refused.
    session.defaultSession.setPermissionCheckHandler((_page, permission, origin, { mediaType }) =>
      decide(mediaType === "audio" ? "microphone" : permission, origin),
    );
    session.defaultSession.setPermissionRequestHandler((_page, permission, answer, details) => {
      // One request may be for the camera too.
      const isMicrophone = "mediaTypes" in details && details.mediaTypes?.join() === "audio";
      const isGranted = decide(isMicrophone ? "microphone" : permission, details.requestingUrl);
      if (!isGranted || !isMicrophone || process.platform !== "darwin") return answer(isGranted);
      // macOS asks its user as well, and records nothing but silence until then.
      void systemPreferences.askForMediaAccess("microphone").then(answer);
    });
  },
};

/** `URL` tells no origin for a scheme that it doesn't know. */
function originOf(address: string): string {
  const { protocol: scheme, host } = new URL(address);
  return `${scheme}//${host}`;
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

const electronDesktop: Desktop = {
  get prefersDark() {
    return nativeTheme.shouldUseDarkColors;
  },
  openExternal: openWithBrowser,
  async openPath(file) {
    const failure = await shell.openPath(path.normalize(file));
    if (failure) throw new Error(failure);
  },
  // Windows finds no file behind a "/", as the tools in the cloud write it.
  showItemInFolder: (file) => shell.showItemInFolder(path.normalize(file)),
  async saveDialog({ defaultPath, filters = [] }) {
    const options = {
      ...(defaultPath && { defaultPath }),
      filters: filters.map(({ name, extensions }) => ({ name, extensions: [...extensions] })),
      properties: ["createDirectory" as const],
    };
    const window = BrowserWindow.getFocusedWindow();
    const { canceled, filePath } = await (window
      ? dialog.showSaveDialog(window, options)
      : dialog.showSaveDialog(options));
    return canceled ? undefined : filePath;
  },
  async folderDialog() {
    const options = { properties: ["openDirectory" as const, "createDirectory" as const] };
    const window = BrowserWindow.getFocusedWindow();
    const { filePaths } = await (window
      ? dialog.showOpenDialog(window, options)
      : dialog.showOpenDialog(options));
    return filePaths[0];
  },
  async confirm({ message, yes, no, signal }) {
    const buttons = [yes, no];
    const options = {
      type: "warning",
      message,
      buttons,
      defaultId: 1,
      cancelId: 1,
      noLink: true,
      signal,
    } as const;
    // Without a window macOS holds the whole program until the answer, and takes no question back.
    const anyWindow = process.platform === "darwin" ? BrowserWindow.getAllWindows()[0] : undefined;
    const window = BrowserWindow.getFocusedWindow() ?? anyWindow;
    const { response } = await (window
      ? dialog.showMessageBox(window, options)
      : dialog.showMessageBox(options));
    return response === 0 && !signal.aborted;
  },
  writeText: (text) => clipboard.writeText(text),
  async writeImage(bytes) {
    const image = nativeImage.createFromBuffer(Buffer.from(bytes));
    // It turns no photograph upright.
    if (image.isEmpty() || isTurnedPhoto(bytes)) return false;
    const png = new Blob([new Uint8Array(image.toPNG())], { type: "image/png" });
    await clipboard.write([new ClipboardItem({ "image/png": png })]);
    return true;
  },
  createTray(icon) {
    const tray = new Tray(icon);
    return {
      setMenu: (items) => tray.setContextMenu(menuOf(items)),
      setToolTip: (text) => tray.setToolTip(text),
      onClick(listener) {
        tray.on("click", listener);
        return () => void tray.off("click", listener);
      },
      dispose: () => tray.destroy(),
    };
  },
  async protect(text) {
    return (await hasKeyStore()) ? safeStorage.encryptStringAsync(text) : undefined;
  },
  async reveal(bytes) {
    try {
      if (!(await hasKeyStore())) return undefined;
      return (await safeStorage.decryptStringAsync(Buffer.from(bytes))).result;
    } catch {
      return undefined; // written by another user, or with a key that has gone
    }
  },
};

/** Linux without a key store "encrypts" with a password that everybody knows. */
const hasKeyStore = async () =>
  (await safeStorage.isAsyncEncryptionAvailable()) &&
  (process.platform !== "linux" || safeStorage.getSelectedStorageBackend() !== "basic_text");
