import rendererAddress from "plotly.js-dist-min/plotly.min.js?url";
import { cell, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { fieldsOf } from "#/base/read-fields";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import { ForeignDocument } from "#/pages/client/foreign-documents/foreign-document";
import { type Chart, lookOnPage } from "./chart";
import { type ChartNews, type ChartOrder, type PictureOrder, serveChart } from "./chart-script";
import { withBorders } from "./chart-sources";

/** Some charts would take minutes. */
const longestDrawingMs = 60_000;

const config = {
  displayModeBar: false,
  displaylogo: false,
  responsive: true,
  scrollZoom: false,
  showTips: false,
};

/** Without an error it is the renderer itself that failed. */
type ChartState = "loading" | "drawn" | { readonly error: unknown };

/**
 * Shows a chart by the plot renderer. A figure can hold markup, addresses and endless work, and some kinds of chart build
 * code, so it all runs in a frame where none of that matters.
 */
export class ChartFrame implements Disposable {
  readonly $: {
    readonly state$: Readable<ChartState>;
    /** The user has looked at a part of the chart more closely. */
    readonly isZoomed$: Readable<boolean>;
  };

  readonly #state$ = cell<ChartState>("loading");
  readonly #isZoomed$ = cell(false);
  readonly #document: ForeignDocument;
  #drawn: { readonly figure: FigureSpec; readonly look: string } | undefined;
  #picture: PromiseWithResolvers<string> | undefined;
  #limit: ReturnType<typeof setTimeout> | undefined;

  /** `network` names the addresses that charts may ask. */
  constructor(network: readonly string[]) {
    this.$ = { state$: this.#state$, isZoomed$: this.#isZoomed$ };
    const renderer = new URL(rendererAddress, location.href).href;
    const html = `<style>html, body { height: 100%; margin: 0; overflow: hidden }</style>
      <body><script src="${renderer}"></script><script>(${serveChart.toString()})()</script>`;
    this.#document = new ForeignDocument(
      { html, network: [renderer, ...network] },
      { onMessage: (message) => this.#hear(fieldsOf(message) as ChartNews), onFlood: () => this.#fail() },
    );
  }

  get element(): HTMLElement {
    return this.#document.element;
  }

  /** Draws the chart of a figure. One that already has this look stays as the user has left it. */
  async draw(figure: FigureSpec, chart: Chart, look: string, locale: object): Promise<void> {
    if (this.#drawn?.figure === figure && this.#drawn.look === look) return;
    const drawn = (this.#drawn = { figure, look });
    clearTimeout(this.#limit);
    this.#limit = setTimeout(() => this.#fail(), longestDrawingMs);
    try {
      const whole = await withBorders(chart);
      if (this.#drawn !== drawn) return;
      this.#order({ chart: whole, onPage: lookOnPage(chart), config: { ...config, ...locale } });
    } catch (error) {
      this.#fail(error);
    }
  }

  /** Answers the address of a picture that holds all of the chart. Another one must wait until then. */
  takePicture(picture: PictureOrder): Promise<string> {
    this.#picture = Promise.withResolvers();
    this.#order({ picture });
    return this.#picture.promise;
  }

  dispose(): void {
    clearTimeout(this.#limit);
    this.#picture?.reject(new Error("The chart is gone"));
    this.#document.dispose();
  }

  #fail(error?: unknown): void {
    this.dispose();
    this.#state$.set({ error });
  }

  #order(order: ChartOrder): void {
    this.#document.post(order);
  }

  /** It may say anything. */
  #hear(news: Partial<ChartNews>): void {
    switch (news.kind) {
      case "drawn":
        clearTimeout(this.#limit);
        return this.#state$.set("drawn");
      case "zoomed":
        return this.#isZoomed$.set(true);
      case "not-drawn":
        return this.#fail(news.reason && new Error(String(news.reason)));
      case "picture":
        // Anything else would be fetched and saved.
        if (String(news.url).startsWith("data:image/")) this.#picture?.resolve(String(news.url));
        return;
      case "no-picture":
        return this.#picture?.reject(new Error(String(news.reason)));
    }
  }
}
