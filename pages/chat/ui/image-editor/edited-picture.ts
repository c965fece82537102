import { wholeOf } from "#/base/saved-media/transfer";
import { asPixels } from "#/pages/client/pictures/harmless-pictures";
import { isQuicklyDrawn } from "#/pages/client/pictures/vast-pictures";
import { fetchMedia } from "#/pages/client/save-to/fetch-media";
import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import { pictureSource } from "#/pages/preview/pictures/picture-source";
import { drawTurned } from "./draw-turned";
import { drawStrokes, highlight } from "./mask-strokes";
import { type Size, turnSize } from "./size";
import type { Marks, TurnAnswer, TurnRequest } from "./turn-picture.worker";

/** The picture as it is turned. Without a network `shown`, the element that shows it, may still have it. */
export async function turnedPicture(url: string, turns: number, shown: HTMLImageElement): Promise<Blob> {
  try {
    return await drawOutOfTheWay({ file: await readPicture(url), turns });
  } catch (error) {
    console.warn("[image editor] the picture is taken from the page", error);
    const canvas = canvasOf(turnSize(naturalSize(shown), turns));
    drawTurned(canvas, shown, turns);
    return canvas.convertToBlob();
  }
}

interface Annotation extends Marks {
  readonly turns: number;
}

/** The picture with the marks on it, or the marks alone where its server lets no page read it. */
export async function annotatedPicture(url: string, { turns, ...marks }: Annotation): Promise<Blob> {
  try {
    return await drawOutOfTheWay({ file: await readPicture(url), turns, marks });
  } catch (error) {
    console.warn("[image editor] the marks are sent without the picture", error);
    const canvas = canvasOf(marks.size);
    drawSheet(canvas);
    drawStrokes(canvas.getContext("2d")!, marks.strokes, highlight, marks.scale);
    return canvas.convertToBlob();
  }
}

/** The picture's own size, as long as it is known. */
export function naturalSize({ naturalWidth, naturalHeight, width, height }: HTMLImageElement): Size {
  return { width: naturalWidth || width, height: naturalHeight || height };
}

/** A server may answer this with something else than what it gave the page to show, which could take hours to draw. */
async function readPicture(url: string): Promise<Blob> {
  const file = await wholeOf(await fetchMedia(await asPixels(pictureSource(url))));
  if (!(await isQuicklyDrawn(file))) throw new Error("This takes too long to draw");
  return file;
}

const limitMs = 30_000;

/** A large photograph would hold the page up for a second. */
const worker = new TimedWorker<TurnRequest, TurnAnswer>(
  workerHelper(() => new Worker(new URL("./turn-picture.worker.ts", import.meta.url), { type: "module" })),
  limitMs,
);

async function drawOutOfTheWay(request: TurnRequest): Promise<Blob> {
  const answer = await worker.ask(request);
  if (answer instanceof Blob) return answer;
  throw new Error(answer);
}

function canvasOf({ width, height }: Size): OffscreenCanvas {
  return new OffscreenCanvas(width, height);
}

/** White, with a frame that tells where the picture ends. */
function drawSheet(canvas: OffscreenCanvas): void {
  const { width, height } = canvas;
  const context = canvas.getContext("2d")!;
  context.fillStyle = "#ffffff";
  context.fillRect(0, 0, width, height);
  context.lineWidth = 2;
  context.strokeStyle = "rgba(15, 23, 42, 0.18)";
  context.strokeRect(1, 1, Math.max(1, width - 2), Math.max(1, height - 2));
}
