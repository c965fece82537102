import { observe, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { shownLine } from "#/base/foreign-text/shown-line";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { fieldsOf, listOf, numberOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import { ForeignDocument } from "#/pages/client/foreign-documents/foreign-document";
import { nestsTooDeep } from "#/pages/flow/model/yaml/check-room";
import {
  type CodeAction,
  type CodeNews,
  type CodeOrder,
  type CodeResource,
  servePackageCode,
} from "./package-code-script";

export interface PackageCode {
  /** The text of the module that draws. */
  readonly code: string;
  /** What of it is called; without a name, its default export. */
  readonly exportName?: string;
  readonly fields: Readonly<Record<string, unknown>>;
  /** What the code follows, and may change where a cell takes changes. */
  readonly cells: Readonly<Record<string, Readable<unknown> | Writable<unknown>>>;
  /** The files beside the code, by their paths from there. */
  readonly resources: Readonly<Record<string, CodeResource>>;
  /** The code's words and fields are as light or dark as the page. */
  readonly isDark$: Readable<boolean>;
}

type FrameNews = CodeNews | { readonly kind: "height"; readonly height: number };

interface CodeListeners {
  readonly onActions: (actions: readonly CodeAction[]) => void;
  readonly onHeight: (height: number) => void;
  readonly onFail: (reason: string) => void;
  /** Hears that the code keeps the page busy. */
  readonly onFlood: () => void;
}

const mostActions = 20;
const longestEndMs = 2000;
/** As long as a frame of the screen. What the code says again and again meanwhile is taken in once. */
const pauseMs = 16;

/**
 * Lets a package draw by code of its own. The code runs where it reaches nothing of ours; the values that it works with
 * are mirrored there.
 */
export class PackageCodeFrame implements Disposable {
  readonly #bag = new DisposableBag();
  readonly #document: ForeignDocument;
  readonly #code: PackageCode;
  readonly #listeners: CodeListeners;
  /** As the frame has them. */
  readonly #values = new Map<string, unknown>();
  /** What the code has said last of each thing, until it is taken in. */
  readonly #news = new Map<string, FrameNews>();
  #isEnding = false;

  constructor(code: PackageCode, listeners: CodeListeners) {
    this.#code = code;
    this.#listeners = listeners;
    const html = `<style>body { margin: 0; font: 12px system-ui }</style>
      <body><script>(${servePackageCode.toString()})((address) => import(address))</script>`;
    this.#document = this.#bag.add(
      new ForeignDocument(
        { html },
        {
          onMessage: (message) => this.#hear(fieldsOf(message) as unknown as FrameNews),
          onFlood: listeners.onFlood,
        },
      ),
    );
    const { exportName, fields, cells, resources, isDark$ } = code;
    const dress = (isDark: boolean) => this.#document.post({ colorScheme: isDark ? "dark" : "light" });
    this.#bag.add(observe(isDark$, dress));
    for (const [name, cell] of Object.entries(cells)) {
      this.#values.set(name, cell.peek());
      this.#bag.add(cell.subscribe((value) => this.#follow(name, value)));
    }
    const values = Object.fromEntries(this.#values);
    this.#order({ code: code.code, exportName, fields, cells: values, resources });
  }

  get element(): HTMLIFrameElement {
    return this.#document.element;
  }

  /** Settles when the code can be heard. */
  get ready(): Promise<void> {
    return this.#document.ready;
  }

  /** The user has pressed one of the buttons that the code has asked for. */
  press(type: string): void {
    this.#order({ pressed: type });
  }

  /** Lets the code store and release what it has, out of sight. To be called while the frame is still on the page. */
  end(): void {
    this.#takeIn();
    const { body } = document;
    // Moved in any other way, a frame begins anew.
    if (this.#bag.disposed || !this.element.isConnected || !("moveBefore" in body)) return this.dispose();
    this.#isEnding = true;
    this.element.style.display = "none";
    body.moveBefore(this.element, null);
    const timer = setTimeout(() => this.dispose(), longestEndMs);
    this.#bag.add(() => clearTimeout(timer));
    this.#order({ ending: true });
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #order(order: CodeOrder): void {
    this.#document.post(order);
  }

  /** What the code has written itself it doesn't hear again. */
  #follow(name: string, value: unknown): void {
    if (equalData(this.#values.get(name), value)) return;
    this.#values.set(name, value);
    this.#order({ cell: name, value });
  }

  #hear(news: FrameNews): void {
    if (this.#news.size === 0) setTimeout(() => this.#takeIn(), pauseMs);
    this.#news.set(news.kind === "cell" ? `cell ${news.cell}` : news.kind, news);
  }

  #takeIn(): void {
    const all = [...this.#news.values()];
    this.#news.clear();
    for (const news of all) if (!this.#bag.disposed) this.#take(news);
  }

  #take(news: FrameNews): void {
    if (this.#isEnding && news.kind !== "cell" && news.kind !== "ended") return;
    switch (news.kind) {
      case "height":
        this.#listeners.onHeight(numberOf(news.height) ?? 0);
        break;
      case "cell": {
        const cell = Object.hasOwn(this.#code.cells, news.cell) ? this.#code.cells[news.cell]! : undefined;
        if (!cell || !("set" in cell)) return;
        this.#values.set(news.cell, news.value);
        if (!nestsTooDeep(news.value)) (cell as Writable<unknown>).set(news.value);
        this.#follow(news.cell, cell.peek()); // it may have refused that
        break;
      }
      case "actions":
        this.#listeners.onActions(listOf(news.actions).slice(0, mostActions).map(readAction));
        break;
      case "ended":
        this.dispose();
        break;
      case "failed":
        this.#listeners.onFail(shownLine(plainText(news.reason)));
    }
  }
}

function readAction(action: unknown): CodeAction {
  const { type, title } = fieldsOf(action);
  return { type: plainText(type), title: typeof title === "string" ? shownLine(title) : undefined };
}
