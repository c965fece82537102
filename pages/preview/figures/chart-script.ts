import type * as Plotly from "plotly.js-dist-min";
import type { Chart } from "./chart";

export interface PictureOrder {
  readonly format: "png" | "jpeg" | "webp" | "svg";
  readonly width: number;
  readonly height: number;
  readonly scale: number;
}

/** What the page asks for. */
export interface ChartOrder {
  readonly chart?: Chart;
  /** How its layout differs on the page. */
  readonly onPage?: object;
  readonly config?: object;
  readonly picture?: PictureOrder;
}

/** What the page hears. */
export type ChartNews =
  | { readonly kind: "drawn" | "zoomed" }
  | { readonly kind: "picture"; readonly url: string }
  | { readonly kind: "not-drawn" | "no-picture"; readonly reason: string };

/** Runs in the frame, beside the renderer. Its text is sent there, so it may use nothing from outside itself. */
export function serveChart(): void {
  // It may not have loaded.
  const { Plotly: renderer } = globalThis as unknown as { readonly Plotly: typeof Plotly };
  const highestPicture = 16_000;
  const box = document.body.appendChild(document.createElement("div"));
  box.style.height = "100%";
  const tell = (news: ChartNews) => parent.postMessage(news, "*");
  let shown: Chart | undefined;

  addEventListener("message", ({ source, data: order }: MessageEvent<ChartOrder>) => {
    if (source !== top) return;
    const fail = (kind: "not-drawn" | "no-picture") => (error: unknown) =>
      tell({ kind, reason: renderer ? String((error as Error | undefined)?.message ?? error) : "" });
    if (order.chart) draw(order.chart, order).catch(fail("not-drawn"));
    if (order.picture) take(order.picture).catch(fail("no-picture"));
  });
  addEventListener("resize", () => void fitChina(box, innerWidth, innerHeight));

  async function draw(chart: Chart, { onPage, config }: ChartOrder): Promise<void> {
    shown = chart;
    const { data, layout, frames } = structuredClone(chart); // the renderer writes into what it gets
    const whole = { data, frames, config, layout: { ...layout, ...onPage } };
    const graph = await renderer.newPlot(box, whole as never);
    await fitChina(box, innerWidth, innerHeight);
    graph.on("plotly_relayout", (change) => {
      if (Object.keys(change).some((name) => /^[xy]axis\d*\.range/.test(name))) tell({ kind: "zoomed" });
    });
    tell({ kind: "drawn" });
  }

  async function take({ width, height, ...picture }: PictureOrder): Promise<void> {
    const sheet = document.body.appendChild(document.createElement("div"));
    sheet.style.cssText = "position: absolute; left: -100000px; top: 0";
    try {
      // Only what is on a page gets its size, so a higher page may show that it has to be higher still.
      let [drawn, needed] = [0, height];
      for (let pass = 0; pass < 4 && needed > drawn; pass++) {
        drawn = Math.min(needed, highestPicture);
        const { data, layout } = structuredClone(shown!);
        const sized = { ...layout, width, height: drawn, autosize: false };
        await renderer.newPlot(sheet, data as never, sized, { staticPlot: true });
        needed = Math.min(heightOfTables(sheet), highestPicture);
      }
      await fitChina(sheet, width, drawn);
      const url = await renderer.toImage(sheet as never, { ...picture, width, height: drawn });
      tell({ kind: "picture", url });
    } finally {
      renderer.purge(sheet);
      sheet.remove();
    }
  }

  /** Lets all of China be seen: it lies within 88 by 73 pixels where the world has 512. */
  async function fitChina(graph: HTMLElement, width: number, height: number): Promise<void> {
    if (!shown || shown.mapsOfChina.length === 0) return;
    const zoom = Math.log2(Math.max(0.5, Math.min((width - 130) / 88, (height - 64) / 73)));
    await renderer.relayout(graph, Object.fromEntries(shown.mapsOfChina.map((map) => [`${map}.zoom`, zoom])));
  }

  /** How high the whole chart must be to show every row of its tables. */
  function heightOfTables(chart: HTMLElement): number {
    interface Block {
      readonly rows: readonly { readonly rowHeight: number }[];
    }
    interface Table {
      readonly size: { readonly t: number; readonly b: number; readonly h: number };
      readonly groupHeight: number;
      readonly rowBlocks: readonly Block[];
      readonly headerRowBlocks: readonly Block[];
    }
    const heights = [...chart.querySelectorAll(".table-control-view")].map((element) => {
      const table = (element as unknown as { readonly __data__: Table }).__data__;
      const { size, groupHeight, rowBlocks, headerRowBlocks } = table;
      const rows = [...headerRowBlocks, ...rowBlocks].flatMap((block) => block.rows);
      const sum = rows.reduce((height, { rowHeight }) => height + rowHeight, 0);
      return Math.ceil((sum * size.h) / groupHeight) + size.t + size.b;
    });
    return Math.max(0, ...heights);
  }
}
