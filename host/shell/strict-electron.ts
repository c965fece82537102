/*
 * Builds the module anew for each call of createStrictElectron, with classes, windows, a ready
 * flag and a list of calls of its own. Functions made by noted run check over their arguments and
 * then add the call to the list, which the test reads later. Windows, the tray, protocol.handle
 * and the default session throw until whenReady has run, while schemes can be registered only
 * before it. Quitting and closing go through events whose listeners may object, and isPrevented
 * turns an objection into the boolean that ends the step.
 */
import { EventEmitter } from "node:events";
import fs from "node:fs";
import path from "node:path";

type System = "win32" | "darwin";
type Values = Readonly<Record<string, unknown>>;

/** What an argument has to be: the name of its type, a class, or the types of its fields. */
type Kind = string | (abstract new (...values: never[]) => unknown) | { readonly [field: string]: Kind };

/**
 * Stands in for the module "electron" in tests of the adapter, and refuses what the real one refuses: calls before it is
 * ready, arguments of another type, a preload script that is a module. What a system lacks isn't there.
 */
export function createStrictElectron(system: System, userData: string) {
  let isReady = false;
  /** The calls that leave no other trace. */
  const calls: (readonly [name: string, ...values: unknown[]])[] = [];

  const needsReady = (what: string) => {
    if (!isReady) throw new Error(`${what} can only be used after the app is ready`);
  };
  /** A function that checks its arguments and notes the call. */
  const noted = (name: string, kinds: readonly Kind[] = [], answer?: unknown) =>
    function (...values: unknown[]) {
      // Walks the kinds and not the values: a missing argument is checked as undefined and throws,
      // while arguments beyond the kinds pass unchecked. With ["string"], send(channel, data) has
      // only its channel checked, but both are noted.
      kinds.forEach((kind, index) => check(values[index], kind, `${name}, argument ${index}`));
      calls.push([name, ...values]);
      // The same value for every call, so callers of a function that answers with a promise share
      // that one promise.
      return answer;
    };

  class App extends EventEmitter {
    readonly name = "Zavik AI";
    readonly isPackaged = true;
    readonly commandLine = { appendSwitch: noted("appendSwitch", ["string"]) };
    /**
     * The kind "image file" wants a path that exists, so the icon has to be on disk when this is
     * called.
     */
    readonly dock = system === "darwin" ? { setIcon: noted("dock.setIcon", ["image file"]) } : undefined;
    readonly setAppUserModelId = system === "win32" ? noted("setAppUserModelId", ["string"]) : undefined;
    readonly setAsDefaultProtocolClient = noted("setAsDefaultProtocolClient", ["string"], true);
    readonly requestSingleInstanceLock = () => true;
    readonly relaunch = noted("relaunch");
    readonly getVersion = () => "1.0.0";
    readonly getAppPath = () => path.resolve("app.asar");
    /**
     * Too early a call gives an empty string and no error, so a language chosen before the app is
     * ready shows only in its result.
     */
    readonly getLocale = () => (isReady ? "en-US" : "");
    /**
     * Other names lead to the folder around the profile: with userData "/tmp/a/profile",
     * getPath("logs") is "/tmp/a".
     */
    readonly getPath = (name: string) =>
      name === "userData" || name === "sessionData" ? userData : path.dirname(userData);
    /**
     * Nothing is awaited inside, so the flag is set and the cache file written before the caller
     * gets its promise.
     */
    readonly whenReady = async () => {
      isReady = true;
      // From now on it has its files open.
      fs.mkdirSync(path.join(userData, "Cache"), { recursive: true });
      // Writes its own file and leaves others in the folder alone, so a test can tell what was
      // removed before this moment.
      fs.writeFileSync(path.join(userData, "Cache/index"), "");
    };

    /** As the system's menu does it: the windows and their pages can still object, and then the program goes on. */
    quit(): void {
      // This event's preventDefault does nothing: a listener can prepare for the end here, but
      // only a window or "will-quit" can stop it.
      this.emit("before-quit", { preventDefault() {} });
      for (const window of BrowserWindow.getAllWindows()) window.close();
      // One window that stays ends the attempt before "will-quit", so listeners that clean up
      // there haven't run and the program remains usable.
      if (BrowserWindow.getAllWindows().length > 0) return;
      // An objection here leaves the program without windows but running. Another call of quit
      // then starts over with "before-quit".
      if (isPrevented((event) => this.emit("will-quit", event))) return;
      this.emit("quit");
    }
  }
  const app = new App();

  class WebContents extends EventEmitter {
    /** The page has a listener to "beforeunload" that objects. */
    hasUnfinishedWork = false;
    openHandler: (details: { readonly url: string }) => Values = () => ({ action: "allow" });
    readonly send = noted("send", ["string"]);
    readonly isCrashed = () => false;
    /** A page that hangs never answers. */
    hangs = false;
    readonly mainFrame = {
      // The code isn't run but parsed as JSON: "1" resolves to 1, and anything that isn't JSON
      // throws from the call itself instead of rejecting. While the page hangs, the code isn't
      // even parsed.
      executeJavaScript: (code: string) =>
        this.hangs ? new Promise(() => {}) : Promise.resolve(JSON.parse(code) as unknown),
    };

    setWindowOpenHandler(handler: (details: { readonly url: string }) => Values): void {
      check(handler, "function", "setWindowOpenHandler");
      this.openHandler = handler;
    }

    /** The page asks for a window, and gets it or not. */
    open(url: string): BrowserWindow | undefined {
      const { action, overrideBrowserWindowOptions = {} } = this.openHandler({ url });
      if (action !== "allow") return undefined;
      // The handler's options pass through the constructor's checks, so a wrong or unknown one
      // throws here, as it would for a window that the program opens itself.
      const opened = new BrowserWindow(overrideBrowserWindowOptions as Values);
      // Listeners run before the caller gets the window, so whatever they set up on it is already
      // in place then.
      this.emit("did-create-window", opened, { url });
      return opened;
    }
  }

  class BrowserWindow extends EventEmitter {
    static readonly #all = new Set<BrowserWindow>();
    static readonly getAllWindows = () => [...BrowserWindow.#all];
    static readonly getFocusedWindow = () => null;
    static readonly fromWebContents = (contents: unknown) =>
      BrowserWindow.getAllWindows().find(({ webContents }) => webContents === contents) ?? null;

    readonly id = BrowserWindow.#all.size + 1;
    readonly webContents = new WebContents();
    /** A window has the application's menu, unless its title bar is hidden. */
    hasMenuBar: boolean;
    url = "";
    readonly setTitleBarOverlay =
      system === "win32"
        ? noted("setTitleBarOverlay", [{ color: "string", symbolColor: "string", height: "number" }])
        : undefined;
    /**
     * Changes the field instead of noting a call, so a test reads hasMenuBar to learn the outcome.
     */
    readonly setMenuBarVisibility =
      system === "win32" ? (isVisible: boolean) => void (this.hasMenuBar = isVisible) : undefined;
    readonly show = noted("show");
    readonly hide = noted("hide");
    readonly focus = noted("focus");
    readonly isMinimized = () => false;

    constructor(readonly options: Values = {}) {
      super();
      needsReady("BrowserWindow");
      for (const [name, value] of Object.entries(options)) {
        // The name is looked up before the value, so an unknown option throws even when it is
        // undefined, while a known one may be undefined.
        const kind = windowOptions[name];
        if (!kind) throw new Error(`No window has the option ${name}`);
        if (value !== undefined) check(value, kind, name);
      }
      this.hasMenuBar = system === "win32" && options["titleBarStyle"] !== "hidden";
      // Comes last, so a window that was refused never shows up in getAllWindows.
      BrowserWindow.#all.add(this);
    }

    async loadURL(url: string): Promise<void> {
      check(url, "string", "loadURL");
      this.url = url;
    }

    /** The program hears of it first, then the page. */
    close(): void {
      if (isPrevented((event) => this.emit("close", event))) return;
      const { webContents } = this;
      // Here preventDefault has the opposite sense: it overrules the page and lets the window
      // close. Without a listener that calls it, the page's objection stands.
      const isOverruled = () => isPrevented((event) => webContents.emit("will-prevent-unload", event));
      if (webContents.hasUnfinishedWork && !isOverruled()) return;
      // Removed before "closed" is told, so a listener that counts the windows no longer finds
      // this one.
      BrowserWindow.#all.delete(this);
      this.emit("closed");
    }
  }

  class Menu {
    static readonly setApplicationMenu = noted("setApplicationMenu", [Menu]);
    static buildFromTemplate(items: readonly Values[]): Menu {
      return new Menu(items);
    }
    readonly popup = noted("popup", [{ window: BrowserWindow }]);

    constructor(readonly items: readonly Values[]) {
      for (const item of items) {
        // An empty label is enough, but an empty role or type counts as none.
        if (item["label"] === undefined && !item["role"] && !item["type"]) {
          throw new TypeError("A menu item has a label, a role or a type");
        }
        // Goes through the table and not the item, so a field that the table lacks passes, unlike
        // an unknown window option.
        for (const [name, kind] of Object.entries(menuItem)) {
          if (item[name] !== undefined) check(item[name], kind, `menu item, ${name}`);
        }
        // A submenu has to be built already; a plain array of items throws.
        if (item["submenu"]) check(item["submenu"], Menu, "submenu");
      }
    }
  }

  class Tray extends EventEmitter {
    readonly setToolTip = noted("setToolTip", ["string"]);
    readonly setContextMenu = noted("setContextMenu", [Menu]);
    readonly destroy = noted("tray.destroy");

    constructor(icon: string) {
      super();
      needsReady("Tray");
      check(icon, "image file", "Tray");
    }
  }

  const defaultSession = {
    cookies: { get: async () => [], flushStore: async () => {} },
    clearStorageData: async () => {},
    clearCache: noted("clearCache", [], Promise.resolve()),
    flushStorageData: noted("flushStorageData"),
    fetch,
    webRequest: {
      onBeforeSendHeaders: noted("onBeforeSendHeaders", [{ urls: Array, types: Array }, "function"]),
      onHeadersReceived: noted("onHeadersReceived", [{ urls: Array }, "function"]),
    },
    setPermissionCheckHandler: noted("setPermissionCheckHandler", ["function"]),
    setPermissionRequestHandler: noted("setPermissionRequestHandler", ["function"]),
    setSpellCheckerEnabled: noted("setSpellCheckerEnabled", ["boolean"]),
    registerPreloadScript: noted("registerPreloadScript", [{ type: "string", filePath: "script" }], "1"),
  };

  const module = {
    app,
    autoUpdater: new EventEmitter(),
    BrowserWindow,
    clipboard: {},
    ClipboardItem: class {},
    dialog: {
      showErrorBox: noted("showErrorBox", ["string", "string"]),
      /** The index of the pressed button. */
      showMessageBox: noted("showMessageBox", [], Promise.resolve({ response: 1 })),
      showMessageBoxSync: noted("showMessageBoxSync", [BrowserWindow, questionOptions], 1),
    },
    ipcMain: Object.assign(new EventEmitter(), {
      handle: noted("ipcMain.handle", ["string", "function"]),
      removeHandler: noted("ipcMain.removeHandler", ["string"]),
    }),
    Menu,
    nativeImage: {},
    nativeTheme: { shouldUseDarkColors: false },
    protocol: {
      registerSchemesAsPrivileged(schemes: unknown) {
        if (isReady) throw new Error("Schemes are registered before the app is ready");
        check(schemes, Array, "registerSchemesAsPrivileged");
      },
      isProtocolHandled: () => false,
      // Readiness is checked before the call is noted, so one that comes too early leaves nothing
      // in the list.
      handle(...values: unknown[]) {
        needsReady("protocol");
        noted("protocol.handle", ["string", "function"])(...values);
      },
    },
    safeStorage: {},
    session: {
      // A getter, so that reading the property too early throws, while loading the module doesn't.
      get defaultSession() {
        needsReady("Session");
        return defaultSession;
      },
    },
    shell: { openExternal: noted("openExternal", ["string"], Promise.resolve()) },
    systemPreferences: {},
    Tray,
  };
  return { module, calls };
}

/**
 * Also the full list of permitted names, at both levels: an option that the program begins to use
 * has to be added here, or each window with it throws.
 */
const windowOptions: Readonly<Record<string, Kind>> = {
  width: "number",
  height: "number",
  minWidth: "number",
  minHeight: "number",
  icon: "image file",
  show: "boolean",
  backgroundColor: "string",
  titleBarStyle: "string",
  titleBarOverlay: "boolean or object",
  trafficLightPosition: { x: "number", y: "number" },
  vibrancy: "string",
  webPreferences: {
    contextIsolation: "boolean",
    sandbox: "boolean",
    nodeIntegration: "boolean",
    nodeIntegrationInSubFrames: "boolean",
    spellcheck: "boolean",
    autoplayPolicy: "string",
    preload: "script",
    webSecurity: "boolean",
    allowRunningInsecureContent: "boolean",
  },
};

const questionOptions: Kind = {
  type: "string",
  message: "string",
  buttons: Array,
  defaultId: "number",
  cancelId: "number",
  noLink: "boolean",
};

const menuItem: Readonly<Record<string, Kind>> = {
  label: "string",
  role: "string",
  type: "string",
  accelerator: "string",
  enabled: "boolean",
  visible: "boolean",
  click: "function",
};

/** Whether a listener calls off what the event tells of. */
function isPrevented(tell: (event: { preventDefault(): void }) => void): boolean {
  // Works because emit calls its listeners synchronously. One that calls preventDefault only after
  // an await comes too late, as the answer has been returned.
  let isCalledOff = false;
  tell({ preventDefault: () => (isCalledOff = true) });
  return isCalledOff;
}

function check(value: unknown, kind: Kind, what: string): void {
  if (!fits(value, kind))
    throw new TypeError(`${what}: ${JSON.stringify(value)} is no ${JSON.stringify(kind)}`);
}

function fits(value: unknown, kind: Kind): boolean {
  if (typeof kind === "function") return value instanceof kind;
  if (typeof kind === "object") {
    if (typeof value !== "object" || value === null) return false;
    // Fields may be missing but not unknown: for { height: "number" }, {} and { height: 40 } fit,
    // while { height: "40" } and { width: 40 } don't.
    return Object.entries(value).every(
      ([name, own]) => own === undefined || (kind[name] && fits(own, kind[name])),
    );
  }
  if (kind === "boolean or object") return typeof value === "boolean" || typeof value === "object";
  if (kind === "image file") return fits(value, "string") && fs.existsSync(value as string);
  if (kind === "script") {
    // A sandboxed preload script is read as CommonJS, whatever the package says.
    return fits(value, "string") && path.isAbsolute(value as string) && !/\.m?js$/.test(value as string);
  }
  // Reached by the plain type names alone, so a new special kind needs its own line above;
  // otherwise no value would ever fit it.
  return typeof value === kind;
}
