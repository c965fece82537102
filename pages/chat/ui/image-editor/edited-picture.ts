import { wholeOf } from "#/base/saved-media/transfer";
import { asPixels } from "#/pages/client/harmless-pictures";
import { fetchMedia } from "#/pages/client/save-to/fetch-media";
import { isQuicklyDrawn } from "#/pages/client/vast-pictures";
import { pictureSource } from "#/pages/preview/pictures/picture-source";
import { drawStrokes, type MaskStroke } from "./mask-strokes";
import { type Size, turnSize } from "./size";

/** The picture as it is turned. Without a network `shown`, the element that shows it, may still have it. */
export async function turnedPicture(url: string, turns: number, shown: HTMLImageElement): Promise<Blob> {
  const { image, type } = await loadPicture(url).catch((error: unknown) => {
    console.warn("[image editor] the picture is taken from the page", error);
    return { image: shown, type: "image/png" };
  });
  const canvas = canvasOf(turnSize(naturalSize(image), turns));
  drawTurned(canvas, image, turns);
  return canvas.convertToBlob({ type });
}

interface Annotation {
  readonly strokes: readonly MaskStroke[];
  readonly turns: number;
  /** Of the picture, as it is turned. */
  readonly size: Size;
  /** How many times as large it is as it was shown. */
  readonly scale: number;
}

const highlight = "rgba(255, 38, 38, 0.55)";

/** The picture with the marks on it, or the marks alone where its server lets no page read it. */
export async function annotatedPicture(url: string, annotation: Annotation): Promise<Blob> {
  const { strokes, turns, size, scale } = annotation;
  const canvas = canvasOf(size);
  try {
    drawTurned(canvas, (await loadPicture(url)).image, turns);
  } catch (error) {
    console.warn("[image editor] the marks are sent without the picture", error);
    drawSheet(canvas);
  }
  drawStrokes(canvas.getContext("2d")!, strokes, highlight, scale);
  return canvas.convertToBlob();
}

/** The picture's own size, as long as it is known. */
export function naturalSize({ naturalWidth, naturalHeight, width, height }: HTMLImageElement): Size {
  return { width: naturalWidth || width, height: naturalHeight || height };
}

/** A server may answer this with something else than what it gave the page to show, which could take hours to draw. */
async function loadPicture(url: string): Promise<{ image: HTMLImageElement; type: string }> {
  const blob = await wholeOf(await fetchMedia(await asPixels(pictureSource(url))));
  if (!(await isQuicklyDrawn(blob))) throw new Error("This takes too long to draw");
  const image = new Image();
  image.src = URL.createObjectURL(blob);
  try {
    await image.decode();
    return { image, type: blob.type || "image/png" };
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

function canvasOf({ width, height }: Size): OffscreenCanvas {
  return new OffscreenCanvas(width, height);
}

function drawTurned(canvas: OffscreenCanvas, image: HTMLImageElement, turns: number): void {
  const context = canvas.getContext("2d")!;
  const { width, height } = turnSize(canvas, turns);
  context.save();
  context.translate(canvas.width / 2, canvas.height / 2);
  context.rotate((turns * Math.PI) / 2);
  context.drawImage(image, -width / 2, -height / 2, width, height);
  context.restore();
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
