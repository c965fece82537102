import { EventEmitter } from "#/base/event-emitter";
import { isRequestStage } from "./chromium-headers";
import type { DevToolsSession, Params } from "./devtools";
import type { RecordedDesktop } from "./recorded-desktop";
import type { Decision, MenuItem, Overlay, ShellWindow, WindowEvents } from "./shell";

type Decide = (url: string) => Decision;

/** It never tells that its page has crashed or hangs: the browser itself then offers to reload. */
export class ChromiumWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  readonly #page: DevToolsSession;
  readonly #desktop: RecordedDesktop;
  #mayOpen: Decide = () => "deny";
  #mayNavigate: Decide = () => "deny";
  #hostNavigates = false;
  /** The documents that have stood here, newest last, and whether they have loaded. */
  readonly #documents = new Map<string, boolean>();
  readonly #asked: Decision[] = [];
  readonly #opened: string[] = [];

  constructor(
    readonly id: number,
    page: DevToolsSession,
    /** Also the id of its main frame. */
    readonly targetId: string,
    desktop: RecordedDesktop,
  ) {
    super();
    this.#page = page;
    this.#desktop = desktop;
  }

  async start(): Promise<void> {
    this.#page.on("Page.windowOpen", ({ url }) => {
      this.#asked.push(this.#mayOpen(url as string));
      this.#closeRefused();
    });
    this.#page.on("Fetch.requestPaused", (event) => {
      if (isRequestStage(event) && event["resourceType"] === "Document") void this.#decideNavigation(event);
    });
    this.#page.on("Page.lifecycleEvent", ({ name, frameId, loaderId }) => {
      if (frameId !== this.targetId) return;
      if (name === "init" || name === "load") this.#documents.set(loaderId as string, name === "load");
    });
    await this.#page.send("Page.enable");
    await this.#page.send("Page.setLifecycleEventsEnabled", { enabled: true });
  }

  async load(url: string): Promise<void> {
    this.#hostNavigates = true;
    const { errorText, loaderId } = await this.#page.send("Page.navigate", { url });
    if (errorText) throw new Error(`${errorText}: ${url}`);
    // A page that loads itself anew in between counts too.
    const hasLoaded = () => this.#documents.has(loaderId as string) && [...this.#documents.values()].at(-1);
    const nextStep = () =>
      this.#page.next("Page.lifecycleEvent").then(
        () => true,
        () => false, // the window was closed
      );
    while (!hasLoaded()) if (!(await nextStep())) return;
    // Nothing leads back to the empty page with which the window began.
    await this.#page.send("Page.resetNavigationHistory");
  }

  reload(): void {
    void this.#page.send("Page.reload").catch(() => {});
  }

  /** It is one for all windows. */
  async clearCache(): Promise<void> {
    await this.#page.send("Network.clearBrowserCache");
  }

  bringForward(): void {
    this.#desktop.record("bringForward", this.id);
    void this.#setState("normal");
    void this.#page.send("Page.bringToFront").catch(() => {});
  }

  hide(): void {
    this.#desktop.record("hide", this.id);
    void this.#setState("minimized");
  }

  close(): void {
    let prevented = false;
    this.emit("close", { preventDefault: () => (prevented = true) });
    if (!prevented) this.#closeTarget(this.targetId);
  }

  /** Closes it whoever objects, and waits until it is gone. */
  goAway(): Promise<void> {
    const gone = new Promise<void>((resolve) => this.on("closed", resolve));
    this.#closeTarget(this.targetId);
    return gone;
  }

  setOverlay(overlay: Overlay): void {
    this.#desktop.record("setOverlay", overlay);
  }

  popupMenu(items: readonly MenuItem[]): void {
    this.#desktop.record("popupMenu", items);
  }

  onNewWindow(decide: Decide): void {
    this.#mayOpen = decide;
  }

  onNavigation(decide: Decide): void {
    this.#mayNavigate = decide;
  }

  /** A window that the page opens is reported twice, in either order: with its address, and with its target. */
  newWindowOpened(targetId: string): void {
    this.#opened.push(targetId);
    this.#closeRefused();
  }

  newWindowClicked(url: string, targetId: string): void {
    if (this.#mayOpen(url) === "deny") this.#closeTarget(targetId);
  }

  markDestroyed(): void {
    this.emit("closed");
    this.dispose();
  }

  #closeRefused(): void {
    while (this.#asked.length > 0 && this.#opened.length > 0) {
      const targetId = this.#opened.shift()!;
      if (this.#asked.shift() === "allow") continue;
      // The page hangs when its new window goes while it still opens it, so wait until the page answers again.
      void this.#page
        .send("Runtime.evaluate", { expression: "0" })
        .catch(() => {})
        .then(() => this.#closeTarget(targetId));
    }
  }

  #closeTarget(targetId: string): void {
    void this.#page.devtools.browser.send("Target.closeTarget", { targetId }).catch(() => {});
  }

  async #decideNavigation({ requestId, request, frameId }: Params): Promise<void> {
    const isMainFrame = frameId === this.targetId;
    const refused =
      isMainFrame && !this.#hostNavigates && this.#mayNavigate(request.url as string) === "deny";
    if (isMainFrame) this.#hostNavigates = false;
    await this.#page
      .send(refused ? "Fetch.failRequest" : "Fetch.continueRequest", {
        requestId,
        ...(refused && { errorReason: "Aborted" }),
      })
      .catch(() => {}); // the page has gone, and the request with it
  }

  async #setState(windowState: string): Promise<void> {
    const { browser } = this.#page.devtools;
    try {
      const { windowId } = await browser.send("Browser.getWindowForTarget", { targetId: this.targetId });
      await browser.send("Browser.setWindowBounds", { windowId, bounds: { windowState } });
    } catch {} // closed meanwhile
  }
}
