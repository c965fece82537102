import type { Disposable } from "#/base/lifetime";
import { fieldsOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { ownSources } from "./own-address";

export interface ForeignContent {
  readonly html: string;
  /** Addresses whose origins it may reach; by default it gets only pictures, films and sounds of our own cloud. */
  readonly network?: readonly string[] | undefined;
  readonly colorScheme?: "light" | "dark" | undefined;
}

interface ForeignListeners {
  /** Hears what the document says beside its links, which can be anything. */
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
  readonly element: HTMLIFrameElement;
  /** The window that shows it. */
  readonly #page: Window;
  readonly #listeners: ForeignListeners;
  readonly #loaded = Promise.withResolvers<void>();
  #heard = 0;
  #countedSince = 0;

  constructor(
    { html, network = [], colorScheme = "light" }: ForeignContent,
    listeners: ForeignListeners,
    page: Window = window,
  ) {
    this.#listeners = listeners;
    this.#page = page;
    this.element = page.document.createElement("iframe");
    this.element.setAttribute("sandbox", "allow-scripts allow-forms");
    this.element.src = "/frames/foreign.html";
    // An origin that is nobody's has no name, so the message goes to whoever is there. That is our own document.
    const origins = network.map((address) => new URL(address).origin);
    const content = { html, colorScheme, network: origins, media: ownSources() };
    this.element.addEventListener("load", () => this.element.contentWindow!.postMessage(content, "*"));
    page.addEventListener("message", this.#hear);
  }

  /** Settles when the document can listen. */
  get ready(): Promise<void> {
    return this.#loaded.promise;
  }

  /** Says something to the document, once it can listen. */
  post(message: unknown): void {
    void this.ready.then(() => this.#contentWindow?.postMessage(message, "*"));
  }

  dispose(): void {
    this.#page.removeEventListener("message", this.#hear);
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
      this.#loaded.resolve(); // our own document around the content says nothing else
    } else if (event.source === this.#contentWindow) {
      const { kind, url } = fieldsOf(event.data);
      if (kind === "link") this.#openLink(url);
      else this.#listeners.onMessage(event.data);
    }
  };

  /** A document can say that a link was clicked when none was. So the user must just have done something in it. */
  #openLink(url: unknown): void {
    const { document, navigator } = this.#page;
    const isClicked = document.activeElement === this.element && navigator.userActivation.isActive;
    if (isClicked && typeof url === "string" && isWebAddress(url)) {
      this.#page.open(url, "_blank", "noopener,noreferrer");
    }
  }

  /** Frames that the content has made count as well. */
  #isFromWithin(source: Window | null): boolean {
    for (let frame = source; frame; frame = frame.parent === frame ? null : frame.parent) {
      if (frame === this.element.contentWindow) return true;
    }
    return false;
  }
}
