import { wholeOf } from "#/base/saved-media/transfer";
import { fetchMedia } from "./fetch-media";

/** Puts an image on the clipboard: as it is where the browser takes its kind, and else as PNG, which every browser takes. */
export async function copyImage(url: string): Promise<void> {
  if (!("ClipboardItem" in globalThis) || !("clipboard" in navigator)) {
    throw new Error("Image clipboard is unavailable");
  }
  const image = await wholeOf(await fetchMedia(url));
  const type = image.type || "image/png";
  const item = ClipboardItem.supports(type)
    ? { [type]: new Blob([image], { type }) }
    : { "image/png": await toPng(image) };
  await navigator.clipboard.write([new ClipboardItem(item)]);
}

async function toPng(image: Blob): Promise<Blob> {
  const bitmap = await createImageBitmap(image);
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  canvas.getContext("2d")!.drawImage(bitmap, 0, 0);
  return canvas.convertToBlob();
}
