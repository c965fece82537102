/*
 * Wraps Electron's BrowserWindow as the host's window: options go in through the constructor, and
 * native events come out under the names of the shell's contract. Decisions travel back the other
 * way, through callbacks that the owner sets and the guards ask on new windows, navigations and
 * redirects. A flag shared by reload and the crash listener keeps a deliberate restart from being
 * reported as a crash. The same sandbox preferences serve the main window and the windows that
 * pages open.
 */
import { BrowserWindow, Menu, type MenuItemConstructorOptions } from "electron";
import { EventEmitter } from "#/base/event-emitter";
import { sleep } from "#/base/sleep";
import { editActions } from "#/contracts/host/edit-actions";
import {
  type Decision,
  type MenuItem,
  type Overlay,
  type ShellWindow,
  type WindowEvents,
  type WindowOptions,
} from "./shell";

type Decide = (url: string) => Decision;

const answersWithinMs = 1000;

export class ElectronWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  readonly native: BrowserWindow;
  readonly id: number;
  /**
   * Until the owner sets its rules, pages can neither open windows nor navigate away.
   */
  #mayOpen: Decide = () => "deny";
  #mayNavigate: Decide = () => "deny";
  #isReloading = false;

  constructor(options: WindowOptions, show: boolean) {
    super();
    // What is named here needs translating. The rest goes to Electron as it is, so a new window
    // option must bear Electron's name or be taken out here.
    const { bridgeScript, webSecurity = true, overlay, macButtonPosition, macMaterial, ...rest } = options;
    this.native = new BrowserWindow({
      ...rest,
      show,
      titleBarStyle: "hidden",
      titleBarOverlay: overlay ?? true,
      ...(macButtonPosition && { trafficLightPosition: macButtonPosition }),
      ...(macMaterial && { vibrancy: macMaterial }),
      webPreferences: {
        ...sandboxed,
        preload: bridgeScript,
        webSecurity,
        allowRunningInsecureContent: false,
      },
    });
    this.id = this.native.id;
    // Electron reads the refusal when the listeners return, so a listener must decide at once, not
    // after an await.
    this.native.on("close", (event) => this.emit("close", { preventDefault: () => event.preventDefault() }));
    // Preventing this event overrules the page's objection, and the page unloads after all.
    this.native.webContents.on("will-prevent-unload", (event) =>
      this.emit("objection", { overrule: () => event.preventDefault() }),
    );
    this.native.on("closed", () => {
      this.emit("closed");
      this.dispose();
    });
    this.native.webContents.on("context-menu", (_event, { isEditable, editFlags }) =>
      this.emit("context-menu", {
        editable: isEditable,
        possible: new Set(editActions.filter((action) => editFlags[flags[action]])),
      }),
    );
    this.native.on("unresponsive", () => void this.#tellIfPageHangs());
    // Passed on unfiltered, so it can come without an "unresponsive" before it.
    this.native.on("responsive", () => this.emit("responsive"));
    this.native.webContents.on("render-process-gone", (_event, { reason }) => {
      if (reason !== "clean-exit" && !this.#isReloading) this.emit("crashed");
      this.#isReloading = false;
    });
    this.#guard(this.native);
  }

  /**
   * Electron raises no "will-navigate" for this call, so the navigation rule isn't asked about the
   * address itself, though it is about a server's redirect.
   */
  load(url: string): Promise<void> {
    return this.native.loadURL(url);
  }

  reload(): void {
    const { webContents } = this.native;
    if (!webContents.isCrashed()) {
      // Set only when a process is about to be ended. After a crash no such event would follow,
      // and the flag would swallow the next real one.
      this.#isReloading = true;
      webContents.forcefullyCrashRenderer(); // a page that hangs would never get to it
    }
    webContents.reload();
  }

  bringForward(): void {
    this.native.show();
    if (this.native.isMinimized()) this.native.restore();
    this.native.focus();
  }

  hide(): void {
    this.native.hide();
  }

  close(): void {
    this.native.close();
  }

  setOverlay(overlay: Overlay): void {
    this.native.setTitleBarOverlay(overlay);
  }

  popupMenu(items: readonly MenuItem[]): void {
    menuOf(items).popup({ window: this.native });
  }

  onNewWindow(decide: Decide): void {
    this.#mayOpen = decide;
  }

  onNavigation(decide: Decide): void {
    this.#mayNavigate = decide;
  }

  /** A document from outside can hang alone, in a process of its own. Then nobody has to load the page again. */
  async #tellIfPageHangs(): Promise<void> {
    const { mainFrame } = this.native.webContents;
    // An answer after 300 ms wins the race with true, and nothing is emitted. After 1000 ms
    // without one the sleep wins with no value, and the page counts as hanging.
    const answers = mainFrame.executeJavaScript("true").catch(() => true); // closed meanwhile
    if (!(await Promise.race([answers, sleep(answersWithinMs)]))) this.emit("unresponsive");
  }

  /** What the page may open is held by the same rules. */
  #guard({ webContents }: BrowserWindow): void {
    // The rule is looked up at each request, so a later one also holds for windows already open.
    webContents.setWindowOpenHandler(({ url }) => ({
      action: this.#mayOpen(url),
      overrideBrowserWindowOptions: { webPreferences: sandboxed },
    }));
    webContents.on("did-create-window", (opened) => {
      // Elsewhere a window has a menu bar of its own. Its keys still work.
      if (process.platform !== "darwin") opened.setMenuBarVisibility(false);
      this.#guard(opened);
    });
    webContents.on("will-navigate", (event) => {
      if (this.#mayNavigate(event.url) === "deny") event.preventDefault();
    });
    webContents.on("will-redirect", (event) => {
      // Redirects are told of embedded frames too, which the rule leaves alone.
      if (event.isMainFrame && this.#mayNavigate(event.url) === "deny") event.preventDefault();
    });
  }
}

export const sandboxed = {
  contextIsolation: true,
  sandbox: true,
  nodeIntegration: false,
  nodeIntegrationInSubFrames: true, // brings them no Node while there is none, but the scripts that run before their own
  spellcheck: false, // no menu offers corrections
  autoplayPolicy: "document-user-activation-required", // as in browsers: else documents from outside make noise at once
} as const;

const flags = {
  undo: "canUndo",
  redo: "canRedo",
  cut: "canCut",
  copy: "canCopy",
  paste: "canPaste",
  delete: "canDelete",
  selectAll: "canSelectAll",
} as const;

/**
 * The cast hides mismatches from the type checker: menu items must keep to the fields of
 * Electron's template.
 */
export const menuOf = (items: readonly MenuItem[]) =>
  Menu.buildFromTemplate(items as MenuItemConstructorOptions[]);
