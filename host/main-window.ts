import path from "node:path";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { isMailAddress } from "#/base/mail-address";
import { isWebAddress } from "#/base/web-address";
import leavePage from "#/texts/source/tables/leave-page";
import { tableTranslate } from "#/texts/table-translate";
import { editMenu } from "./edit-menu";
import { offerReload } from "./offer-reload";
import type { Decision, Shell, ShellWindow } from "./shell/shell";
import { titleBarOverlayFor } from "./title-bar";
import type { WindowTheme } from "./window-theme";
import { WindowsTray } from "./windows-tray";

interface MainWindowOptions {
  readonly bridgeScript: string;
  readonly webSecurity: boolean;
  readonly theme: WindowTheme;
}

/** The application's one window. On Windows it goes to the tray when it is closed, until the application quits. */
export class MainWindow implements Disposable {
  readonly #shell: Shell;
  readonly #options: MainWindowOptions;
  #window: ShellWindow | undefined;
  /** The application's start opens the first one. */
  #isOpening = true;
  readonly #bag = new DisposableBag();
  #tray: WindowsTray | undefined;
  /** The language of the pages, once they have told it. */
  #locale: string | undefined;
  #quitReason: "user" | "auto_update" | undefined;

  constructor(shell: Shell, options: MainWindowOptions) {
    this.#shell = shell;
    this.#options = options;
    // An installer closes the windows before the application hears that it quits.
    this.#bag.add(shell.app.on("before-quit-for-update", () => (this.#quitReason = "auto_update")));
    this.#bag.add(shell.app.on("before-quit", () => (this.#quitReason ??= "user")));
  }

  /** Why the application quits, as long as it does: the page may object. */
  get quitReason(): "user" | "auto_update" | undefined {
    return this.#quitReason;
  }

  /** Opens the window and answers once its page has loaded. */
  async open(): Promise<void> {
    this.#isOpening = true;
    const window = await this.#create().finally(() => (this.#isOpening = false));
    await window.load(`${this.#shell.pageOrigin}/`);
  }

  /** Shows the window. On macOS it may have been closed, and opens again. */
  bringForward(): void {
    if (this.#window) this.#window.bringForward();
    else if (!this.#isOpening && !this.#quitReason) {
      this.open().catch((error: unknown) => console.warn("[deva-diduded] failed to open the window", error));
    }
  }

  /** Puts menu and tray into the language of the pages. */
  setLocale(locale: string): void {
    this.#locale = locale;
    this.#tray?.setLocale(locale);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  async #create(): Promise<ShellWindow> {
    const { app, desktop } = this.#shell;
    const { theme, ...options } = this.#options;
    const isWindows = app.platform === "win32";
    const begins = await theme.load();
    const overlay = titleBarOverlayFor(begins);
    const window = await this.#shell.createWindow({
      width: 1200,
      height: 800,
      minWidth: 800,
      minHeight: 600,
      icon: path.join(app.resourcesPath, "icon.png"),
      ...options,
      ...(isWindows && { overlay }),
      // An empty window is white, which dazzles at night. On macOS it shows its material, in the system's theme.
      ...((app.platform !== "darwin" || begins !== theme.system) && { backgroundColor: overlay.color }),
      macButtonPosition: { x: 10, y: 17 },
      macMaterial: "fullscreen-ui",
    });
    this.#window = window;
    window.on("closed", () => {
      if (this.#window === window) this.#window = undefined;
    });
    window.on("context-menu", ({ editable, possible }) => {
      if (editable) window.popupMenu(editMenu(possible, this.#locale ?? app.locale));
    });
    offerReload(window, desktop, () => this.#locale ?? app.locale);
    window.on("objection", ({ overrule }) => {
      const t = tableTranslate(leavePage, this.#locale ?? app.locale);
      if (desktop.confirmAtOnce({ message: t("uploading"), yes: t("leave"), no: t("stay") })) overrule();
      else this.#quitReason = undefined;
    });
    window.onNewWindow((url) => (/^(blob:|about:blank$)/.test(url) ? "allow" : this.#openOutside(url)));
    window.onNavigation((url) => (this.#isOwnPage(url) ? "allow" : this.#openOutside(url)));
    if (isWindows) this.#keepInTray(window);
    return window;
  }

  /** Nothing but the application's own page has a place in its windows. */
  #openOutside(url: string): Decision {
    if (isMailAddress(url) || (isWebAddress(url) && !this.#isOwnPage(url))) {
      this.#shell.desktop.openExternal(url).catch((error: unknown) => {
        console.warn("[deva-diduded] failed to open the system browser", error);
      });
    }
    return "deny";
  }

  #isOwnPage(url: string): boolean {
    return url.startsWith(`${this.#shell.pageOrigin}/`);
  }

  #keepInTray(window: ShellWindow): void {
    try {
      this.#tray ??= this.#bag.add(
        new WindowsTray(this.#shell, {
          open: () => this.bringForward(),
          exit: () => this.#shell.app.quit(),
        }),
      );
    } catch (error) {
      console.warn("[deva-diduded] failed to initialize windows tray lifecycle", error);
      return; // without a tray nothing would lead back to a hidden window
    }
    window.on("close", (event) => {
      if (this.#quitReason) return;
      event.preventDefault();
      window.hide();
    });
  }
}
