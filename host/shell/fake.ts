/*
 * Holds in plain fields what the host hands over, so that a test can read it back or set it
 * beforehand. The functions that the host registers, such as handlers, the header rule and the
 * decisions of a window, are stored and run only when the test calls them. Events go the other
 * way: the test emits them, or closes a window or quits, and the host's listeners react. A closing
 * window tells the shell, which drops it from its set and reports when none is left.
 */
import { EventEmitter } from "#/base/event-emitter";
import type { Disposable, Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { RecordedDesktop } from "./recorded-desktop";
import type {
  AppEvents,
  Cookie,
  Decision,
  HeaderRule,
  HostChannel,
  Menu,
  MenuItem,
  Overlay,
  PermissionRequest,
  Sender,
  Shell,
  ShellApp,
  ShellSession,
  ShellWindow,
  WindowEvents,
  WindowOptions,
} from "./shell";

/**
 * A shell without a program, for tests of single services. It notes what the host does, and the test plays the user, the
 * system and the pages. Dispose it at the end of the test.
 */
export class FakeShell implements Shell, Disposable {
  readonly pageOrigin = "app://zavik-ai";
  readonly app: FakeApp;
  readonly session = new FakeSession();
  /**
   * Fields are set in the order they are written, so this has to stand below `pageOrigin`, which
   * it reads.
   */
  readonly channel = new FakeChannel(this.pageOrigin);
  readonly desktop = new RecordedDesktop();
  readonly #windows = new Set<FakeWindow>();

  constructor(app: Partial<FakeApp> = {}) {
    // The given properties are copied over the defaults: `{ platform: "darwin" }` changes the
    // platform and leaves the version at "1.0.0".
    this.app = Object.assign(new FakeApp(), app);
  }

  async createWindow(options: WindowOptions): Promise<FakeWindow> {
    const window = new FakeWindow(options);
    this.#windows.add(window);
    window.once("closed", () => {
      this.#windows.delete(window);
      // Counted after the window has left the set. With two windows open, closing the first leaves
      // a size of 1 and no event; closing the second leaves 0 and emits it.
      if (this.#windows.size === 0) this.app.emit("window-all-closed");
    });
    return window;
  }

  windows(): FakeWindow[] {
    return [...this.#windows];
  }

  dispose(): void {
    // Only windows that are still open are in the set; a closed one has disposed of itself in
    // `close`.
    for (const window of this.#windows) window.dispose();
    this.app.dispose();
  }
}

class FakeApp extends EventEmitter<AppEvents> implements ShellApp {
  version = "1.0.0";
  packaged = true;
  platform: NodeJS.Platform = "win32";
  systemVersion = "10.0.22631";
  shellVersion = "45.0.0";
  argv: readonly string[] = ["zavik-ai"];
  userDataPath = "/user/zavik-ai";
  appDataPath = "/user";
  browserDataPath = "/user/zavik-ai";
  resourcesPath = "/program/resources";
  locale = "en-US";
  /** False plays a start while the application runs. */
  isFirst = true;
  menus: readonly Menu[] = [];
  hasQuit = false;

  async whenReady(): Promise<void> {}

  async requestSingleInstanceLock(): Promise<boolean> {
    return this.isFirst;
  }

  setAsDefaultProtocolClient(): void {}

  setDockIcon(): void {}

  setMenus(menus: readonly Menu[]): void {
    this.menus = menus;
  }

  quit(): void {
    // The flag is set before the events go out, so a listener that calls `quit` again doesn't
    // start a second round.
    if (this.hasQuit) return;
    this.hasQuit = true;
    this.emit("before-quit");
    // Work handed to `waitFor` is dropped, and nobody waits for it. A test that cares about its
    // end has to wait for it by other means.
    this.emit("will-quit", { waitFor: noop });
  }
}

class FakeSession implements ShellSession {
  /**
   * This is the global function as it was when the session was made. A test that replaces the
   * global has to do so before it creates the shell.
   */
  readonly fetch = fetch;
  stored: Cookie[] = [];
  headerRule: { readonly addresses: readonly string[]; readonly rule: HeaderRule } | undefined;
  /**
   * Refuses everything until the host sets its own rule, as the contract of the session demands.
   */
  grants: (request: PermissionRequest) => boolean = () => false;
  readonly flushed: string[] = [];

  async cookies(): Promise<Cookie[]> {
    return this.stored;
  }

  async clearCookies(): Promise<void> {
    // Puts a new array in place instead of emptying the old one, so a list that `cookies` gave out
    // earlier keeps its entries.
    this.stored = [];
  }

  async clearCache(): Promise<void> {}

  async flushCookies(): Promise<void> {
    this.flushed.push("cookies");
  }

  async flushStorage(): Promise<void> {
    this.flushed.push("storage");
  }

  onHeadersReceived(addresses: readonly string[], rule: HeaderRule): void {
    this.headerRule = { addresses, rule };
  }

  onPictureReceived(): void {}

  refuseMedia(): void {}

  onPermissionRequest(grants: (request: PermissionRequest) => boolean): void {
    this.grants = grants;
  }
}

interface Sent {
  /** None for a message to all windows. */
  readonly windowId: number | undefined;
  readonly name: string;
  readonly values: readonly unknown[];
}

class FakeChannel implements HostChannel {
  readonly sent: Sent[] = [];
  readonly #answers = new Map<string, Parameters<HostChannel["handle"]>[1]>();
  readonly #ownPage: Sender;

  constructor(pageOrigin: string) {
    this.#ownPage = { windowId: 1, origin: pageOrigin, isMainFrame: true };
  }

  handle(name: string, answer: Parameters<HostChannel["handle"]>[1]): Dispose {
    this.#answers.set(name, answer);
    // Removes by name, so whatever handler the name has at that moment goes.
    return () => void this.#answers.delete(name);
  }

  onMessage(): Dispose {
    return () => {};
  }

  send(windowId: number | undefined, name: string, ...values: readonly unknown[]): void {
    this.sent.push({ windowId, name, values });
  }

  /** A page asks the host. */
  async request(name: string, value?: unknown, sender?: Partial<Sender>): Promise<unknown> {
    const answer = this.#answers.get(name);
    // As the method is async, this reaches the caller as a rejected promise, like a failure of the
    // handler itself.
    if (!answer) throw new Error(`No handler registered for '${name}'`);
    // Unless told otherwise the sender is the main frame of the application's own page. Passing `{
    // isMainFrame: false }` keeps window 1 and the origin and changes that property alone, which
    // is how a test plays a frame.
    return answer(value, { ...this.#ownPage, ...sender });
  }
}

/**
 * Shared by all shells that use this module, so ids go on counting from one test to the next.
 * Don't expect the first window of a new shell to have id 1.
 */
let lastWindowId = 0;

class FakeWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  readonly id = ++lastWindowId;
  url: string | undefined;
  state: "hidden" | "shown" | "closed" = "shown";
  /** How often it was brought forward. */
  broughtForward = 0;
  reloads = 0;
  overlay: Overlay | undefined;
  menu: readonly MenuItem[] | undefined;
  newWindow: (url: string) => Decision = () => "deny";
  navigation: (url: string) => Decision = () => "deny";

  constructor(readonly options: WindowOptions) {
    super();
    // Later changes go to this field, while `options` keeps the overlay that the window began
    // with.
    this.overlay = options.overlay;
  }

  async load(url: string): Promise<void> {
    this.url = url;
  }

  reload(): void {
    this.reloads++;
  }

  bringForward(): void {
    this.state = "shown";
    this.broughtForward++;
  }

  hide(): void {
    this.state = "hidden";
  }

  close(): void {
    let prevented = false;
    this.emit("close", { preventDefault: () => (prevented = true) });
    // A listener has to object before `emit` returns. The window then stays as it is, and "closed"
    // is not emitted.
    if (prevented) return;
    this.state = "closed";
    this.emit("closed");
    // Comes last, after the listeners of "closed" have run, among them the one by which the shell
    // forgets the window.
    this.dispose();
  }

  setOverlay(overlay: Overlay): void {
    this.overlay = overlay;
  }

  popupMenu(items: readonly MenuItem[]): void {
    this.menu = items;
  }

  onNewWindow(decide: (url: string) => Decision): void {
    this.newWindow = decide;
  }

  onNavigation(decide: (url: string) => Decision): void {
    this.navigation = decide;
  }
}
