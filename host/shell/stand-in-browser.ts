import { noop } from "#/base/noop";
import type { DevTools } from "./devtools";

/**
 * Plays the system's browser next to the application's windows. A link to a scheme that the application has claimed comes
 * back to it, which needs no handler registered with the system.
 */
export class StandInBrowser {
  readonly #devtools: DevTools;
  readonly #schemes: ReadonlySet<string>;
  readonly #onLink: (url: string) => void;

  constructor(devtools: DevTools, schemes: ReadonlySet<string>, onLink: (url: string) => void) {
    this.#devtools = devtools;
    this.#schemes = schemes;
    this.#onLink = onLink;
  }

  async open(url: string): Promise<void> {
    const { browser } = this.#devtools;
    // Each window has cookies of its own, so that one can be somebody else after signing out.
    const profile = await browser.send("Target.createBrowserContext", { disposeOnDetach: true });
    const { targetId } = await browser.send("Target.createTarget", {
      url: "about:blank",
      browserContextId: profile["browserContextId"],
      newWindow: true,
    });
    const page = await this.#devtools.attach(targetId);
    // Reported for every kind of navigation: by script, by click, in a frame and by redirect.
    const close = () => void browser.send("Target.closeTarget", { targetId }).catch(noop);
    const stop = page.on("Network.requestWillBeSent", ({ request }) => {
      if (!this.#schemes.has(request.url.slice(0, request.url.indexOf(":")))) return;
      stop();
      // Left open, it would ask whether to open the link with another program.
      close();
      this.#onLink(request.url);
    });
    await page.followRequests();
    // Not awaited: a system's browser doesn't tell either whether the page loads.
    void page.send("Page.navigate", { url }).then(({ isDownload }) => {
      // A file is saved without the window, which would stay empty.
      if (isDownload) close();
    }, noop);
  }
}
