import { isListening } from "#/pages/client/timed-worker";
import { drawTurned } from "./draw-turned";
import { drawStrokes, highlight, type MaskStroke } from "./mask-strokes";
import { type Size, turnSize } from "./size";

/** What the user has marked on a picture. */
export interface Marks {
  readonly strokes: readonly MaskStroke[];
  /** Of the picture, as it is turned. */
  readonly size: Size;
  /** How many times as large it is as it was shown. */
  readonly scale: number;
}

export interface TurnRequest {
  readonly file: Blob;
  readonly turns: number;
  readonly marks?: Marks;
}

/** The picture, or why there is none. */
export type TurnAnswer = Blob | string;

addEventListener("message", ({ data }: MessageEvent<TurnRequest>) => {
  const answer = (message: TurnAnswer) => postMessage(message);
  turn(data).then(answer, ({ message }: Error) => answer(message));
});
postMessage(isListening);

async function turn({ file, turns, marks }: TurnRequest): Promise<Blob> {
  const image = await createImageBitmap(file);
  const { width, height } = marks?.size ?? turnSize(image, turns);
  const canvas = new OffscreenCanvas(width, height);
  drawTurned(canvas, image, turns);
  if (!marks) return canvas.convertToBlob({ type: file.type || "image/png" });
  drawStrokes(canvas.getContext("2d")!, marks.strokes, highlight, marks.scale);
  return canvas.convertToBlob();
}
