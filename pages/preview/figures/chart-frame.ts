import rendererAddress from "plotly.js-dist-min/plotly.min.js?url";
import type { Disposable } from "#/base/lifetime";
import { fieldsOf } from "#/base/read-fields";
import { ForeignDocument } from "#/pages/client/foreign-document";
import { type Chart, lookOnPage } from "./chart";
import { type ChartNews, type ChartOrder, type PictureOrder, serveChart } from "./chart-script";

/** Some charts would take minutes. */
const longestDrawingMs = 60_000;

interface ChartListeners {
  readonly onDrawn: () => void;
  readonly onZoomed: () => void;
  /** Without a reason the renderer itself could not do its work. */
  readonly onFailed: (reason?: string) => void;
}

/**
 * Shows a chart by the plot renderer. A figure can hold markup, addresses and endless work, and some kinds of chart build
 * code, so it all runs in a frame where none of that matters.
 */
export class ChartFrame implements Disposable {
  readonly #document: ForeignDocument;
  readonly #listeners: ChartListeners;
  #picture: PromiseWithResolvers<string> | undefined;
  #limit: ReturnType<typeof setTimeout> | undefined;

  /** `network` names the addresses that charts may ask. */
  constructor(network: readonly string[], listeners: ChartListeners) {
    this.#listeners = listeners;
    const renderer = new URL(rendererAddress, location.href).href;
    const html = `<style>html, body { height: 100%; margin: 0; overflow: hidden }</style>
      <body><script src="${renderer}"></script><script>(${serveChart.toString()})()</script>`;
    this.#document = new ForeignDocument(
      { html, network: [renderer, ...network] },
      { onMessage: (message) => this.#hear(fieldsOf(message) as ChartNews), onFlood: () => this.#giveUp() },
    );
  }

  get element(): HTMLElement {
    return this.#document.element;
  }

  draw(chart: Chart, config: object): void {
    clearTimeout(this.#limit);
    this.#limit = setTimeout(() => this.#giveUp(), longestDrawingMs);
    this.#order({ chart, onPage: lookOnPage(chart.layout), config });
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

  #giveUp(): void {
    this.dispose();
    this.#listeners.onFailed();
  }

  #order(order: ChartOrder): void {
    this.#document.post(order);
  }

  /** It may say anything. */
  #hear(news: Partial<ChartNews>): void {
    switch (news.kind) {
      case "drawn":
        clearTimeout(this.#limit);
        return this.#listeners.onDrawn();
      case "zoomed":
        return this.#listeners.onZoomed();
      case "not-drawn":
        clearTimeout(this.#limit);
        return this.#listeners.onFailed(String(news.reason));
      case "picture":
        // Anything else would be fetched and saved.
        if (String(news.url).startsWith("data:image/")) this.#picture?.resolve(String(news.url));
        return;
      case "no-picture":
        return this.#picture?.reject(new Error(String(news.reason)));
    }
  }
}
