/*
 * Answers each message with a re-encoded picture, or with the text of the error that prevented
 * one. The picture is decoded once, then drawn at each scale in turn and encoded at falling
 * qualities until a version fits the byte target. If none fits, the smallest version made is the
 * answer, so a Blob may still be larger than asked.
 */
import { isListening } from "../timed-worker";
import { shrinkScales } from "./shrink-scales";

export interface ShrinkRequest {
  readonly file: Blob;
  readonly targetBytes: number;
  /** It stays so where it is; otherwise white shows through. */
  readonly isTransparent?: boolean;
}

/** The picture, or why there is none. */
export type ShrinkAnswer = Blob | string;

const qualities = [0.86, 0.8, 0.74, 0.68, 0.62, 0.56, 0.5];

addEventListener("message", ({ data }: MessageEvent<ShrinkRequest>) => {
  const answer = (message: ShrinkAnswer) => postMessage(message);
  shrink(data).then(answer, ({ message }: Error) => answer(message));
});
postMessage(isListening);

/** Tries every size at every quality, the best first. */
async function shrink({ file, targetBytes, isTransparent = false }: ShrinkRequest): Promise<Blob> {
  const picture = await createImageBitmap(file).catch(() => {
    throw new Error("Failed to decode image for compression");
  });
  const type = isTransparent ? "image/webp" : "image/jpeg";
  let smallest: Blob | undefined;
  for (const scale of shrinkScales(picture)) {
    const canvas = draw(picture, scale, isTransparent);
    for (const quality of qualities) {
      const version = await canvas.convertToBlob({ type, quality });
      if (!smallest || version.size < smallest.size) smallest = version;
      if (version.size <= targetBytes) return version;
    }
  }
  return smallest!;
}

function draw(picture: ImageBitmap, scale: number, isTransparent: boolean): OffscreenCanvas {
  // A very thin side could round to 0, and an empty canvas can't be encoded: 60,000 by 1 at a
  // scale of 0.27 would get no height.
  const lengthOf = (side: number) => Math.max(1, Math.round(side * scale));
  const canvas = new OffscreenCanvas(lengthOf(picture.width), lengthOf(picture.height));
  const context = canvas.getContext("2d");
  if (!context) throw new Error("Failed to create canvas context for image compression");
  context.fillStyle = "#fff";
  // Has to come before the picture is drawn. JPEG keeps no transparency, and clear pixels would
  // otherwise turn black.
  if (!isTransparent) context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}
