import { readHex, writeHex } from "./color";

let context: OffscreenCanvasRenderingContext2D | undefined;

/** Turns what style sheets call a colour into its code, as "tomato" or "rgb(0 0 0 / 50%)". Other texts stay. */
export function colorCode(text: string): string {
  if (readHex(text)) return text;
  context ??= new OffscreenCanvas(1, 1).getContext("2d")!;
  // A text that is no colour changes nothing.
  const unlikely = "#010203";
  context.fillStyle = unlikely;
  context.fillStyle = text;
  const read = context.fillStyle;
  if (read === unlikely) return text;
  if (read.startsWith("#")) return read;
  const [red = 0, green = 0, blue = 0, alpha = 1] = read.match(/[\d.]+/g)!.map(Number);
  return writeHex([red, green, blue, alpha * 255]);
}
