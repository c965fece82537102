import { fileNameAt } from "#/base/url-path";
import { harmlessPictures, isDrawing } from "#/pages/client/harmless-pictures";
import { fetchMedia } from "#/pages/client/save-to/fetch-media";

/** On sharp screens a drawing stays sharp. */
const scale = 2;
/** Browsers draw nothing that is longer. */
const longestSide = 16_000;

/** The address of a picture that clipboards take: a drawing becomes a PNG, and every other picture stays what it is. */
export async function asPixels(url: string): Promise<string> {
  if (isDrawing(url)) return draw(await harmlessPictures.get(url));
  if (url.startsWith("data:") || !/\.svg$/i.test(fileNameAt(url) ?? "")) return url;
  const held = URL.createObjectURL(await (await fetchMedia(url)).blob());
  try {
    return await draw(held);
  } finally {
    URL.revokeObjectURL(held);
  }
}

async function draw(url: string): Promise<string> {
  const drawing = new Image();
  drawing.src = url;
  await drawing.decode();
  const factor = Math.min(scale, longestSide / Math.max(drawing.width, drawing.height));
  const canvas = document.createElement("canvas");
  canvas.width = drawing.width * factor;
  canvas.height = drawing.height * factor;
  canvas.getContext("2d")!.drawImage(drawing, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL();
}
