import fs from "node:fs";
import os from "node:os";
import path from "node:path";
import { EventEmitter } from "#/base/event-emitter";
import type { Disposable, Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { sleep } from "#/base/sleep";
import { isWebAddress } from "#/base/web-address";
import { closeWaysOut } from "#/bridge/close-ways-out";
import { startBrowser, waitForProfile } from "./chromium-browser";
import { ChromiumChannel } from "./chromium-channel";
import { ChromiumDesktop } from "./chromium-desktop";
import { runInEveryDocument } from "./chromium-documents";
import { ResponseHeaders } from "./chromium-headers";
import { ChromiumWindow } from "./chromium-window";
import type { DevTools } from "./devtools";
import { takeInstanceLock } from "./instance-lock";
import type { Pages } from "./page-files";
import { startPageServer } from "./page-server";
import type { RecordedDesktop } from "./recorded-desktop";
import type {
  AppEvents,
  Cookie,
  HeaderRule,
  PermissionRequest,
  PictureRule,
  Shell,
  ShellApp,
  ShellSession,
  WindowOptions,
} from "./shell";
import { StandInBrowser } from "./stand-in-browser";

export interface ChromiumShellOptions {
  readonly pages: Pages;
  /** The browser's program. */
  readonly program: string;
  readonly version: string;
  readonly userDataPath: string;
  readonly resourcesPath: string;
  /** A development server on this machine that answers the pages in place of their folder. */
  readonly developmentPort?: number | undefined;
  readonly argv?: readonly string[];
  readonly headless?: boolean;
  readonly debuggingPort?: number | undefined;
  /** More of the browser's own switches. */
  readonly switches?: readonly string[];
}

interface Browser {
  readonly devtools: DevTools;
  readonly standIn: StandInBrowser;
}

const lastWordMs = 2000;

/** Permissions by the names that the host uses, with those of the browser's protocol. */
const permissionNames = {
  microphone: ["audioCapture"],
  notifications: ["notifications"],
  "clipboard-read": ["clipboardReadWrite"],
  "clipboard-sanitized-write": ["clipboardSanitizedWrite"],
};

/**
 * Shows the pages in a window of the installed Chromium, while the host runs in plain Node. Tray, native menus and
 * dialogs, title bar and key store aren't there: what the host asks of them is recorded, and refused where a page would
 * else tell of it.
 */
export class ChromiumShell implements Shell {
  readonly pageOrigin: string;
  readonly app: ShellApp & EventEmitter<AppEvents>;
  readonly session: ShellSession;
  readonly channel = new ChromiumChannel();
  readonly desktop: RecordedDesktop;
  readonly #options: ChromiumShellOptions;
  readonly #windows = new Set<ChromiumWindow>();
  readonly #schemes = new Set<string>();
  #headerRule: { readonly addresses: readonly string[]; readonly rule: HeaderRule } = {
    addresses: [],
    rule: () => undefined,
  };
  #pictureRule: PictureRule = () => "shown";
  #isRefusedMedia: (url: string) => boolean = () => false;
  #grants: (request: PermissionRequest) => boolean = () => false;
  #browser: Promise<Browser> | undefined;
  #pageServer: Disposable | undefined;
  #releaseLock: Dispose | undefined;
  #lastWindowId = 0;
  #ending: Promise<void> | undefined;

  constructor(options: ChromiumShellOptions) {
    this.#options = options;
    this.pageOrigin = `http://${options.pages.name}.localhost`;
    this.app = Object.assign(new EventEmitter<AppEvents>(), this.#appMembers());
    this.session = this.#sessionMembers();
    const desktop = new ChromiumDesktop();
    this.desktop = Object.assign(desktop, {
      openExternal: async (url: string) => {
        desktop.record("openExternal", url);
        // Chromium itself gives a letter to the program for it.
        if (isWebAddress(url)) await (await this.#browser)?.standIn.open(url);
      },
    });
  }

  async createWindow(options: WindowOptions): Promise<ChromiumWindow> {
    const isFirst = !this.#browser;
    const { devtools } = await (this.#browser ??= this.#start(options));
    const targetId = isFirst ? await firstTarget(devtools) : await newTarget(devtools, options);
    const page = await devtools.attach(targetId);
    const window = new ChromiumWindow(++this.#lastWindowId, page, targetId, this.desktop);
    this.#windows.add(window);
    page.on("closed", () => this.#forget(window));

    const { addresses, rule } = this.#headerRule;
    await Promise.all([
      window.start(),
      this.channel.join(window, page, fs.readFileSync(options.bridgeScript, "utf8")),
      new ResponseHeaders(page, {
        addresses,
        rule,
        pictureRule: this.#pictureRule,
        isRefusedMedia: this.#isRefusedMedia,
      }).start(),
      page.send("Fetch.enable", {
        handleAuthRequests: true,
        patterns: [
          { urlPattern: "*", resourceType: "Document", requestStage: "Request" },
          { urlPattern: "http*", resourceType: "Image", requestStage: "Response" },
          { urlPattern: "http*", resourceType: "XHR", requestStage: "Response" },
          { urlPattern: "http*", resourceType: "Media", requestStage: "Request" },
          { urlPattern: "http*", resourceType: "Media", requestStage: "Response" },
          ...addresses.map((urlPattern) => ({ urlPattern, requestStage: "Response" })),
        ],
      }),
    ]);
    return window;
  }

  windows(): ChromiumWindow[] {
    return [...this.#windows];
  }

  /** Ends the browser in order, so that it keeps its newest cookies. */
  end(): Promise<void> {
    return (this.#ending ??= this.#end());
  }

  async #start({
    width,
    height,
    backgroundColor = "Canvas",
    webSecurity = true,
  }: WindowOptions): Promise<Browser> {
    const { pages, developmentPort, program, headless = false, debuggingPort, switches = [] } = this.#options;
    const server = developmentPort === undefined ? await startPageServer(pages) : undefined;
    this.#pageServer = server;
    const style = encodeURIComponent(`<title>Zavik AI</title><body style="background:${backgroundColor}">`);
    const devtools = startBrowser({
      program,
      profile: this.#profile,
      firstPage: `data:text/html,${style}`,
      width,
      height,
      webSecurity,
      headless,
      debuggingPort,
      switches,
      // The port may differ at every start, the origin that pages see does not.
      hosts: { [`${pages.name}.localhost:80`]: `127.0.0.1:${server?.port ?? developmentPort}` },
    });
    runInEveryDocument(devtools.browser, `(${closeWaysOut.toString()})()`);
    const standIn = new StandInBrowser(devtools, this.#schemes, (link) =>
      this.app.emit("second-instance", [link]),
    );
    devtools.browser.on("Target.targetCreated", ({ targetInfo: { targetId, openerId, url } }) => {
      const opener = this.windows().find((window) => window.targetId === openerId);
      if (opener) {
        opener.newWindowOpened(targetId);
        devtools.attach(targetId as string).catch(noop); // closed meanwhile
      } else if (url !== "about:blank") {
        // A click with a key held down names no opener. Programs open a window with an empty page.
        this.windows()[0]?.newWindowClicked(url, targetId);
      }
    });
    await devtools.browser.send("Target.setDiscoverTargets", { discover: true, filter: [{ type: "page" }] });
    await devtools.browser.send("Browser.grantPermissions", {
      origin: this.pageOrigin,
      permissions: Object.entries(permissionNames).flatMap(([permission, own]) =>
        this.#grants({ permission, origin: this.pageOrigin }) ? own : [],
      ),
    });
    return { devtools, standIn };
  }

  #forget(window: ChromiumWindow): void {
    this.#windows.delete(window);
    window.markDestroyed();
    if (this.#windows.size === 0 && !this.#ending) this.app.emit("window-all-closed");
  }

  async #end(): Promise<void> {
    const browser = await this.#browser?.catch(() => undefined);
    if (browser) {
      const { devtools } = browser;
      // Pages that are closed write down what is new. To those of a browser that ends nobody says a word.
      await Promise.race([Promise.all(this.windows().map((window) => window.goAway())), sleep(lastWordMs)]);
      devtools.browser.send("Browser.close").catch(() => {});
      // It has cookies to write, for which a busy machine takes seconds.
      const timer = setTimeout(() => devtools.process.kill("SIGKILL"), 20_000);
      await devtools.closed;
      clearTimeout(timer);
      this.#forgetWindows();
    }
    this.#releaseLock?.(); // not before the browser has let go of its profile
    this.#pageServer?.dispose();
    this.channel.dispose();
    this.app.dispose();
  }

  /** What the browser has noted of its windows, with all that was written there: nobody opens them again. */
  #forgetWindows(): void {
    const inProfile = ["Sessions", "Session Storage", "History", "Favicons"].map((name) => `Default/${name}`);
    for (const name of [...inProfile, "segmentation_platform"]) {
      fs.rmSync(path.join(this.#profile, name), { recursive: true, force: true });
    }
  }

  get #profile(): string {
    return path.join(this.#options.userDataPath, "chromium");
  }

  #appMembers(): Omit<ShellApp, "on" | "once"> {
    const { version, userDataPath, resourcesPath, argv = process.argv } = this.#options;
    return {
      version,
      packaged: false,
      platform: process.platform,
      systemVersion: os.release(),
      shellVersion: "chromium",
      argv,
      userDataPath,
      appDataPath: path.dirname(userDataPath),
      browserDataPath: path.join(this.#profile, "Default"),
      resourcesPath,
      locale: Intl.DateTimeFormat().resolvedOptions().locale,
      whenReady: async () => {},
      requestSingleInstanceLock: async () => {
        this.#releaseLock = await takeInstanceLock(userDataPath, argv, (secondArgv) => {
          if (!this.#ending) this.app.emit("second-instance", secondArgv);
          return !this.#ending;
        });
        if (!this.#releaseLock) return false;
        await waitForProfile(this.#profile);
        return true;
      },
      setAsDefaultProtocolClient: (scheme) => void this.#schemes.add(scheme),
      setDockIcon: () => {},
      setMenus: () => {},
      quit: () => {
        if (this.#ending) return;
        this.app.emit("before-quit");
        this.app.emit("will-quit", { waitFor: noop }); // the process outlives it
        void this.end();
      },
    };
  }

  #sessionMembers(): ShellSession {
    const ask = async (method: string) => {
      if (!this.#browser) throw new Error("The browser starts with the first window");
      return (await this.#browser).devtools.browser.send(method);
    };
    return {
      cookies: async () => (await ask("Storage.getCookies"))["cookies"] as Cookie[],
      clearCookies: async () => void (await ask("Storage.clearCookies")),
      clearCache: async () => this.windows()[0]?.clearCache(),
      flushCookies: async () => {}, // the browser does both when it ends
      flushStorage: async () => {},
      fetch: (url, options) => fetch(url.replace(nameOnThisMachine, "$1localhost"), options),
      onHeadersReceived: (addresses, rule) => void (this.#headerRule = { addresses, rule }),
      onPictureReceived: (rule) => void (this.#pictureRule = rule),
      refuseMedia: (isRefused) => void (this.#isRefusedMedia = isRefused),
      onPermissionRequest: (grants) => void (this.#grants = grants),
    };
  }
}

/** Browsers know such a name, and Node asks the network for it. */
const nameOnThisMachine = /^(https?:\/\/)[\w.-]+\.localhost(?=[:/])/;

async function firstTarget(devtools: DevTools): Promise<string> {
  for (;;) {
    const { targetInfos } = await devtools.browser.send("Target.getTargets");
    const page = targetInfos.find((target: { type: string }) => target.type === "page");
    if (page) return page.targetId as string;
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}

async function newTarget(devtools: DevTools, { width, height }: WindowOptions): Promise<string> {
  const blank = { url: "about:blank", newWindow: true, width, height };
  return (await devtools.browser.send("Target.createTarget", blank))["targetId"] as string;
}
