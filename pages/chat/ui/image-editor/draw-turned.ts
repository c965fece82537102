import { turnSize } from "./size";

/** Fills a canvas with a picture, turned by so many quarters. */
export function drawTurned(canvas: OffscreenCanvas, image: CanvasImageSource, turns: number): void {
  const context = canvas.getContext("2d")!;
  const { width, height } = turnSize(canvas, turns);
  context.save();
  context.translate(canvas.width / 2, canvas.height / 2);
  context.rotate((turns * Math.PI) / 2);
  context.drawImage(image, -width / 2, -height / 2, width, height);
  context.restore();
}
