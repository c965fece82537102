import type { Disposable } from "#/base/lifetime";

interface ForeignContent {
  readonly html: string;
  /** Addresses whose origins it may reach; none by default. */
  readonly network?: readonly string[] | undefined;
  readonly colorScheme?: "light" | "dark" | undefined;
}

interface ForeignListeners {
  /** Hears what the document says, which can be anything. */
  readonly onMessage: (message: unknown) => void;
  /** The document said more than the page can bear, and is gone. */
  readonly onFlood?: () => void;
}

/** How much a document may say within a second. */
const mostMessages = 1000;

/**
 * A document from outside. Its scripts run, but in an origin of its own, from which no way leads to the page, its storage
 * or the host. It lives while `element` is on the page.
 */
export class ForeignDocument implements Disposable {
  readonly element = document.createElement("iframe");
  readonly #listeners: ForeignListeners;
  /** What was said to the document before it could listen. */
  #unsaid: unknown[] | undefined = [];
  #heard = 0;
  #countedSince = 0;

  constructor({ html, network = [], colorScheme = "light" }: ForeignContent, listeners: ForeignListeners) {
    this.#listeners = listeners;
    this.element.setAttribute("sandbox", "allow-scripts allow-forms");
    this.element.src = "/frames/foreign.html";
    // An origin that is nobody's has no name, so the message goes to whoever is there. That is our own document.
    const content = { html, colorScheme, network: network.map((address) => new URL(address).origin) };
    this.element.addEventListener("load", () => this.element.contentWindow!.postMessage(content, "*"));
    addEventListener("message", this.#hear);
  }

  /** Says something to the document, once it has loaded. */
  post(message: unknown): void {
    if (this.#unsaid) this.#unsaid.push(message);
    else this.#contentWindow?.postMessage(message, "*");
  }

  dispose(): void {
    removeEventListener("message", this.#hear);
    this.element.remove();
  }

  /** Where the content runs: in a frame of our own document. */
  get #contentWindow(): Window | undefined {
    return this.element.contentWindow?.[0];
  }

  readonly #hear = (event: MessageEvent) => {
    if (!this.#isFromWithin(event.source as Window | null)) return;
    if (event.timeStamp - this.#countedSince > 1000) {
      this.#countedSince = event.timeStamp;
      this.#heard = 0;
    }
    if (++this.#heard > mostMessages) {
      this.dispose();
      this.#listeners.onFlood?.();
    } else if (event.source === this.element.contentWindow) {
      this.#hearLoaded();
    } else if (event.source === this.#contentWindow) {
      this.#listeners.onMessage(event.data);
    }
  };

  /** Our own document around the content says nothing else. */
  #hearLoaded(): void {
    const unsaid = this.#unsaid ?? [];
    this.#unsaid = undefined;
    for (const message of unsaid) this.post(message);
  }

  /** Frames that the content has made count as well. */
  #isFromWithin(source: Window | null): boolean {
    for (let frame = source; frame; frame = frame.parent === frame ? null : frame.parent) {
      if (frame === this.element.contentWindow) return true;
    }
    return false;
  }
}
