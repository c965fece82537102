import { type Disposable, DisposableBag } from "#/base/lifetime";
import { fieldsOf, textOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { ownSources } from "../own-address";
import { isInUse } from "./is-in-use";
import { keepKeyboard, tellEntry } from "./keep-keyboard";
import { watchBrowser } from "./watch-browser";
import { isWithin } from "./watch-messages";

export interface ForeignContent {
  readonly html: string;
  /** Addresses whose origins it may reach; by default it gets only pictures, films and sounds of our own cloud. */
  readonly network?: readonly string[] | undefined;
  readonly colorScheme?: "light" | "dark" | undefined;
}

/** A file that a document has made. */
export interface ForeignFile {
  readonly name: string;
  /** Holds all of it. */
  readonly address: string;
}

interface ForeignListeners {
  /** Hears what the document says to its parent beside its links, which can be anything that JSON can hold. */
  readonly onMessage: (message: unknown) => void;
  /** Gets the file that the user has just asked the document for. */
  readonly onFile?: ((file: ForeignFile) => void) | undefined;
  /**
   * The document said more than the page can bear, or past the one that listens to it, or wanted to read what one writes on
   * the page, or left the browser no time, and is gone.
   */
  readonly onFlood?: () => void;
}

/** What our own document around the content gets to show. */
export interface HeldContent {
  readonly html: string;
  readonly colorScheme: "light" | "dark";
  /** The origins that the content may reach. */
  readonly network: readonly string[];
  /** Those from which it gets pictures, films and sounds alone. */
  readonly media: readonly string[];
  /** It is a page for people, which says little by itself, and not a helper of ours. */
  readonly isPage: boolean;
}

/** What our own document around the content tells. */
export type FrameNews =
  | { readonly kind: "loaded" | "flood" | "pressed" }
  /** What the content says to its parent, as JSON. */
  | { readonly kind: "said"; readonly text: string };

/** So long after a click a document could say again and again that it was for a file. */
const clickCountsMs = 5000;
/** Some 4 MB. More would hold the page up on its way to the disk. */
const longestFile = 5_500_000;
/** No disk takes a longer one. It ends with the kind of the file. */
const longestName = 200;

/** A film that stands above all windows can show whatever it likes, as if it were the system that asks. */
export const nothingAbove = "picture-in-picture 'none'";

/**
 * A document from outside. Its scripts run, but in an origin of its own, from which no way leads to the page, its storage
 * or the host. It lives while `element` is on the page.
 */
export class ForeignDocument implements Disposable {
  readonly element: HTMLIFrameElement;
  /** Settles when the document can listen. */
  readonly ready: Promise<void>;
  #isReady!: () => void;
  /** The window that shows it. */
  readonly #page: Window;
  readonly #listeners: ForeignListeners;
  readonly #bag = new DisposableBag();
  #tookFileAt = -Infinity;

  constructor(
    { html, network = [], colorScheme = "light" }: ForeignContent,
    listeners: ForeignListeners,
    page: Window = window,
  ) {
    this.#listeners = listeners;
    this.#page = page;
    this.ready = new Promise((resolve) => (this.#isReady = resolve));
    this.element = page.document.createElement("iframe");
    this.element.setAttribute("sandbox", "allow-scripts allow-forms");
    this.element.allow = nothingAbove;
    this.element.src = "/frames/foreign.html";
    // An origin that is nobody's has no name, so the message goes to whoever is there. That is our own document.
    const origins = network.map((address) => new URL(address).origin);
    const isPage = listeners.onFile !== undefined;
    const content: HeldContent = { html, colorScheme, network: origins, media: ownSources(), isPage };
    this.element.addEventListener("load", () => this.element.contentWindow!.postMessage(content, "*"));
    page.addEventListener("message", this.#hear);
    this.#bag.add(() => page.removeEventListener("message", this.#hear));
    const keys = { takeKeyboard: this.#takeKeyboard, ifUsed: (then: () => void) => this.#ifUsed(then) };
    this.#bag.add(keepKeyboard(this.element, () => this.#end(), page, keys));
    // Without such a listener it is a helper of ours.
    if (listeners.onFlood) this.#bag.add(watchBrowser(() => this.#end()));
  }

  /** Says something to the document, once it can listen. */
  post(message: unknown): void {
    void this.ready.then(() => this.#contentWindow?.postMessage(message, "*"));
  }

  dispose(): void {
    this.#bag.dispose();
    this.element.remove();
  }

  /** Where the content runs: in a frame of our own document. */
  get #contentWindow(): Window | undefined {
    return this.element.contentWindow?.[0];
  }

  readonly #takeKeyboard = () => this.element.contentWindow?.postMessage("take the keyboard", "*");

  /** Our own document around the content knows. */
  #ifUsed(then: () => void): void {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = then;
    this.element.contentWindow?.postMessage("used?", "*", [port2]);
  }

  readonly #hear = (event: MessageEvent) => {
    if (!isWithin(event.source as Window | null, this.element.contentWindow)) return;
    // Reading a message can take as long as its sender likes, so only our own document is heard, which passes on a part.
    if (event.source !== this.element.contentWindow) return this.#end();
    const news = event.data as FrameNews;
    if (news.kind === "said") this.#take(JSON.parse(news.text));
    else if (news.kind === "loaded") this.#isReady();
    else if (news.kind === "pressed") {
      this.#tookFileAt = -Infinity; // the next click may be for another one
      tellEntry(this.element, this.#takeKeyboard);
    } else this.#end();
  };

  #end(): void {
    this.dispose();
    this.#listeners.onFlood?.();
  }

  #take(message: unknown): void {
    const { kind, url, name } = fieldsOf(message);
    if (kind !== "link" && kind !== "file") return this.#listeners.onMessage(message);
    // A document can say that a link was clicked when none was. So the user must just have done something in it.
    if (!isInUse(this.element) || typeof url !== "string") return;
    if (kind === "file") this.#takeFile({ name: (textOf(name) ?? "").slice(-longestName), address: url });
    else if (isWebAddress(url)) this.#page.open(url, "_blank", "noopener,noreferrer");
  }

  #takeFile(file: ForeignFile): void {
    const now = performance.now();
    const isFile = file.address.startsWith("data:") && file.address.length <= longestFile;
    if (!isFile || now - this.#tookFileAt < clickCountsMs) return;
    this.#tookFileAt = now;
    this.#listeners.onFile?.(file);
  }
}
