import type { MermaidConfig } from "mermaid";
import mermaidAddress from "mermaid/dist/mermaid.min.js?url";
import { CachedLoader } from "#/base/cached-loader";
import { fieldsOf } from "#/base/read-fields";
import { ForeignDocument } from "#/pages/client/foreign-documents/foreign-document";
import { isLongData } from "#/pages/client/pictures/data-picture";
import { harmlessPictures } from "#/pages/client/pictures/harmless-pictures";
import { TimedWorker } from "#/pages/client/timed-worker";
import type { Picture } from "../../pictures/picture";
import { diagramConfig } from "./diagram-config";
import { drawableSource } from "./diagram-source";
import { sizedDrawing } from "./sized-drawing";

/** Diagrams by their source. Those that were drawn are there at once when their place comes into sight again. */
export const drawings = { light: drawingsFor(false), dark: drawingsFor(true) };

function drawingsFor(isDark: boolean): CachedLoader<string, Picture> {
  return new CachedLoader((source) => drawDiagram(source, isDark), { capacity: 100 });
}

interface Order {
  readonly source: string;
  readonly config: MermaidConfig;
}

interface Drawing {
  readonly svg?: string;
  /** How long the browser takes to show it. */
  readonly paintMs?: number;
  readonly mistake?: string;
}

/** Some diagrams would take minutes. Their source is shown instead. */
const limitMs = 10_000;

/** The drawer takes no longer ones. */
const longestSource = 50_000;

/** What is larger would hold the page up. */
const longestDrawing = 2_000_000;

/** Of ordinary diagrams, the largest take a tenth of it. */
const longestPaintMs = 100;

const drawOrders = `
  async function paint(svg) {
    const image = new Image();
    image.src = "data:image/svg+xml," + encodeURIComponent(svg);
    await image.decode();
    const context = new OffscreenCanvas(1000, 1000).getContext("2d");
    const start = performance.now();
    context.drawImage(image, 0, 0, 1000, 1000);
    context.getImageData(0, 0, 1, 1); // waits until it is there
    return performance.now() - start;
  }
  addEventListener("message", async ({ source: sender, data: { source, config } }) => {
    if (sender !== top || source === undefined) return; // other frames would have diagrams of their own shown
    try {
      mermaid.initialize(config);
      const place = document.createElement("template");
      place.innerHTML = (await mermaid.render("diagram", source)).svg;
      const svg = new XMLSerializer().serializeToString(place.content.firstChild); // an image takes no mistakes
      if (svg.length > ${longestDrawing}) throw "Too large";
      parent.postMessage({ svg, paintMs: await paint(svg) }, "*");
    } catch (error) {
      parent.postMessage({ mistake: String(error) }, "*");
    }
  });`;

/** The source of a diagram can hold styles, addresses and endless work, so it is drawn where none of them matters. */
const artist = new TimedWorker<Order, Drawing>(({ answer }) => {
  const address = new URL(mermaidAddress, location.href).href;
  const studio = new ForeignDocument(
    { html: `<script src="${address}"></script><script>${drawOrders}</script>`, network: [address] },
    {
      onMessage(message) {
        const { svg, paintMs, mistake } = fieldsOf(message);
        if (typeof svg === "string") answer({ svg, paintMs: Number(paintMs) });
        else if (typeof mistake === "string") answer({ mistake });
      },
    },
  );
  // It measures its texts, so it must be on the page.
  studio.element.inert = true;
  studio.element.style.cssText = "position: fixed; z-index: -1; width: 1000px; height: 1000px; opacity: 0";
  document.body.append(studio.element);
  return studio;
}, limitMs);
artist.prepare();

/**
 * Draws a diagram in the colours of the page. It becomes an image, which can neither run anything nor touch the page.
 * Fails where the source has a mistake.
 */
async function drawDiagram(source: string, isDark: boolean): Promise<Picture> {
  if (source.length > longestSource) throw new Error("Too long");
  const config = diagramConfig(isDark);
  const { svg, paintMs = 0, mistake } = await artist.ask({ source: drawableSource(source), config });
  if (svg === undefined) throw new Error(mistake);
  const { svg: sized, ...size } = sizedDrawing(svg, config.themeVariables.background);
  // Codes for letters, which labels need for their quotes, come out as they were written.
  const whole = sized.replaceAll(/&amp;(quot|#\d+);/g, "&$1;");
  const url = `data:image/svg+xml,${encodeURIComponent(whole)}`;
  // Its styles can have the browser draw billions of dashes. The page gets such a diagram, or a long one, in pixels.
  if (paintMs < longestPaintMs && !isLongData(url)) harmlessPictures.set(url, url);
  return { url, alt: source, ...size };
}
