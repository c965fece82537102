import type { EventEmitter } from "#/base/event-emitter";
import type { Dispose } from "#/base/lifetime";
import type { EditAction } from "#/contracts/host/edit-actions";

/**
 * What the host process needs of the program that shows its pages. Two adapters implement it: electron.ts for users, and
 * chromium.ts for development and end-to-end tests. fake.ts stands in for both where a single service is tested.
 */
export interface Shell {
  /** Where the application's own pages live: the same at every start, so that they find again what they stored. */
  readonly pageOrigin: string;
  readonly app: ShellApp;
  readonly session: ShellSession;
  readonly channel: HostChannel;
  readonly desktop: Desktop;
  createWindow(options: WindowOptions): Promise<ShellWindow>;
  /** The windows that `createWindow` made and that are still open. */
  windows(): ShellWindow[];
}

type Emitter<Events> = Pick<EventEmitter<Events>, "on" | "once">;

export interface AppEvents {
  "window-all-closed": void;
  /** macOS: the dock icon was clicked. */
  activate: void;
  /** The windows are about to close. A page may still object, and then the application goes on. */
  "before-quit": void;
  /** Nothing stops it any more. */
  "will-quit": LastMoment;
  /** An installer is about to quit the application, to put a new version in its place. */
  "before-quit-for-update": void;
  /** The program was started once more, with these arguments. Windows and Linux open a link that way. */
  "second-instance": readonly string[];
  /** macOS hands a link to the running program. */
  "open-url": string;
}

interface LastMoment {
  /** The process lives until this has settled, but no longer than for two seconds. */
  readonly waitFor: (work: Promise<unknown>) => void;
}

export interface ShellApp extends Emitter<AppEvents> {
  readonly version: string;
  /** False when it runs from a checkout. */
  readonly packaged: boolean;
  readonly platform: NodeJS.Platform;
  /** The version of the operating system, such as "14.5", and of the program that shows the pages. */
  readonly systemVersion: string;
  readonly shellVersion: string;
  readonly argv: readonly string[];
  /** This application's own folder, and the one in which every application of the user has such a folder. */
  readonly userDataPath: string;
  readonly appDataPath: string;
  /** Where the program that shows the pages keeps what they store, and its cache. Once the shell is ready, it has that open. */
  readonly browserDataPath: string;
  /** The folder with the application's icons. */
  readonly resourcesPath: string;
  readonly locale: string;
  whenReady(): Promise<void>;
  /** False when the application runs already: that one hears of this start. */
  requestSingleInstanceLock(): Promise<boolean>;
  setAsDefaultProtocolClient(scheme: string): void;
  setDockIcon(path: string): void;
  setMenus(menus: readonly Menu[]): void;
  quit(): void;
}

/** The colours and height of the strip with the window's buttons. */
export interface Overlay {
  readonly color: string;
  readonly symbolColor: string;
  readonly height: number;
}

/** Every window has an isolated context, a sandbox and no Node; these are its other properties. */
export interface WindowOptions {
  readonly width: number;
  readonly height: number;
  readonly minWidth?: number;
  readonly minHeight?: number;
  readonly icon?: string;
  /** Seen until the page has drawn itself. */
  readonly backgroundColor?: string;
  /** Runs in the main frame before the page's own code. */
  readonly bridgeScript: string;
  /** True unless said otherwise. */
  readonly webSecurity?: boolean;
  /** The system's own when absent. */
  readonly overlay?: Overlay;
  readonly macButtonPosition?: { readonly x: number; readonly y: number };
  readonly macMaterial?: "fullscreen-ui";
}

export type Decision = "allow" | "deny";

/** What the system's own items of these names do to the application and its window. */
export type ApplicationAction =
  | "about"
  | "services"
  | "hide"
  | "hideOthers"
  | "unhide"
  | "quit"
  | "reload"
  | "toggleDevTools"
  | "resetZoom"
  | "zoomIn"
  | "zoomOut"
  | "togglefullscreen"
  | "minimize"
  | "close";

interface ContextMenu {
  readonly editable: boolean;
  /** What can be done at the clicked point. */
  readonly possible: ReadonlySet<EditAction>;
}

export interface WindowEvents {
  close: { preventDefault(): void };
  /** The page has not finished its work, and stays unless it is overruled at once. */
  objection: { readonly overrule: () => void };
  closed: void;
  "context-menu": ContextMenu;
  /** The page has ended, and left nothing in its place. */
  crashed: void;
  /** The page has stopped to answer the user, and answers again. */
  unresponsive: void;
  responsive: void;
}

export interface ShellWindow extends Emitter<WindowEvents> {
  readonly id: number;
  /** Settles when the page has loaded. No decision is asked for it. */
  load(url: string): Promise<void>;
  /** Loads the page again, also when it has crashed or hangs. */
  reload(): void;
  /** Shows the window, out of the task bar and above the others. */
  bringForward(): void;
  hide(): void;
  close(): void;
  setOverlay(overlay: Overlay): void;
  popupMenu(items: readonly MenuItem[]): void;
  /** Decides whether the page may open a window of its own. That window has no bridge. Refused until this is called. */
  onNewWindow(decide: (url: string) => Decision): void;
  /** Decides whether the page may replace itself by another. Refused until this is called. */
  onNavigation(decide: (url: string) => Decision): void;
}

export type MenuItem =
  | { readonly type: "separator" }
  | {
      readonly label: string;
      readonly enabled?: boolean;
      /** Does what the system's own item of that name does. */
      readonly role?: EditAction | ApplicationAction;
      /** Other keys than those of the role. */
      readonly accelerator?: string;
      /** False for an item that is there for its keys alone. */
      readonly visible?: boolean;
      readonly click?: () => void;
    };

export interface Menu {
  readonly label: string;
  readonly items: readonly MenuItem[];
}

export interface Tray {
  setMenu(items: readonly MenuItem[]): void;
  setToolTip(text: string): void;
  onClick(listener: () => void): Dispose;
  dispose(): void;
}

export interface SaveDialogOptions {
  readonly defaultPath?: string;
  readonly filters?: readonly { readonly name: string; readonly extensions: readonly string[] }[];
}

export interface Question {
  readonly message: string;
  readonly yes: string;
  /** The harmless answer, which has the focus. */
  readonly no: string;
}

/** What stands around the windows: the system's programs, dialogs, clipboard, tray and key store. */
export interface Desktop {
  readonly prefersDark: boolean;
  /** With the system's browser, which settles it. */
  openExternal(url: string): Promise<void>;
  /** With the program that the system has for it. Fails where there is none. */
  openPath(path: string): Promise<void>;
  showItemInFolder(path: string): void;
  /** The path that the user chose, or nothing when the dialog was closed. The user can make folders in it. */
  saveDialog(options: SaveDialogOptions): Promise<string | undefined>;
  folderDialog(title?: string): Promise<string | undefined>;
  /** False also when the question was closed, or taken back by its signal. */
  confirm(question: Question & { readonly signal: AbortSignal }): Promise<boolean>;
  /** Holds the whole program until the answer. */
  confirmAtOnce(question: Question): boolean;
  /** Returns once the user has read it. */
  showFailure(title: string, text: string): void;
  writeText(text: string): Promise<void>;
  /** False when the bytes are no image that the system can read. */
  writeImage(bytes: Uint8Array): Promise<boolean>;
  createTray(icon: string): Tray;
  /** Encrypts a text with a key that the system keeps for this user, or answers nothing where there is no such key. */
  protect(text: string): Promise<Uint8Array | undefined>;
  /** The text again, or nothing when it can't be decrypted here. */
  reveal(bytes: Uint8Array): Promise<string | undefined>;
}

export interface Cookie {
  readonly name: string;
  readonly value: string;
  readonly domain: string;
  readonly path: string;
  readonly secure?: boolean;
  readonly httpOnly?: boolean;
  /** Seconds since the epoch; a cookie without it ends with the program. */
  readonly expires?: number;
  readonly sameSite?: "None" | "Lax" | "Strict";
}

export type Headers = Readonly<Record<string, readonly string[]>>;

interface HeadersReceived {
  readonly url: string;
  readonly method: string;
  readonly status: number;
  readonly headers: Headers;
}

/** Answers the headers, and the status if it changes, that the page shall see in place of the service's. */
export type HeaderRule = (
  response: HeadersReceived,
) => { readonly headers: Headers; readonly status?: number } | undefined;

/** More than photographs have, in bytes. */
export const longestPicture = 50_000_000;

/**
 * Tells by its headers whether the main frame of a page may show a picture, or play a film or a sound. A picture that is to be
 * shown whole goes to the page when all of it is there and it is no larger than pictures are. One that is to be read is left
 * out, and so is one that the shell can't read before the page does: the page may read these itself, whatever their hosts say.
 */
export type PictureRule = (
  response: Pick<HeadersReceived, "url" | "status" | "headers">,
) => "shown" | "shownWhole" | "read" | "refused";

export interface PermissionRequest {
  /** "microphone", "clipboard-sanitized-write", "notifications", "loopback-network" and their like. */
  readonly permission: string;
  readonly origin: string;
}

/** Cookies, network and permissions, shared by all windows. */
export interface ShellSession {
  cookies(): Promise<Cookie[]>;
  clearCookies(): Promise<void>;
  /** Of answers to the pages' requests. */
  clearCache(): Promise<void>;
  /** Writes to the disk what is still in memory. */
  flushCookies(): Promise<void>;
  flushStorage(): Promise<void>;
  /** Reaches whatever the pages reach, but without their cookies. End it by its signal. */
  fetch(url: string, options: { readonly signal: AbortSignal }): Promise<Response>;
  /** One rule for all responses whose address matches a pattern. Call it before the first window. */
  onHeadersReceived(addresses: readonly string[], rule: HeaderRule): void;
  /** Call it before the first window. */
  onPictureReceived(rule: PictureRule): void;
  /**
   * Keeps pages from asking with the user's cookies for films and sounds at some addresses. A film can be a list of others,
   * for which the browser asks by itself. Call it before the first window.
   */
  refuseMedia(isRefused: (url: string) => boolean): void;
  /** Everything is refused until this is called. Call it before the first window. */
  onPermissionRequest(grants: (request: PermissionRequest) => boolean): void;
}

/** Who sent a message. Answer only the main frame of a page of one's own: any page can learn to send. */
export interface Sender {
  readonly windowId: number;
  /** "null" for a sandboxed frame. */
  readonly origin: string;
  readonly isMainFrame: boolean;
}

/** The one message channel to the pages. Values are plain data, as JSON has it. */
export interface HostChannel {
  /** One handler a name. What it throws fails the page's request. */
  handle(name: string, answer: (value: unknown, sender: Sender) => unknown): Dispose;
  onMessage(name: string, listener: (values: readonly unknown[], sender: Sender) => void): Dispose;
  /** To one window, or to all when no id is given. */
  send(windowId: number | undefined, name: string, ...values: readonly unknown[]): void;
}
