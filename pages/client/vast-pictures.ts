import { decodeBase64 } from "#/base/base64";
import { decodeUrlText } from "#/base/url-path";
import { sniffImageSize } from "./image-size";
import { TimedWorker, workerHelper } from "./timed-worker";
import type { ShrinkAnswer, ShrinkRequest } from "./uploads/shrink-image.worker";

/**
 * In points. A picture of 50 KB can have hundreds of millions. The browser has to unfold them all to draw the least of them,
 * and shows nothing else in that time.
 */
const most = 25_000_000;

/** By so many bytes a picture tells its size. */
const headBytes = 600;

/** A photograph may tell it only after much about the camera. */
const mostHeadBytes = 200_000;

/** Tells whether an address holds such a picture, or one that is written so that only the browser can read it. */
export function mayBeVast(address: string): boolean {
  if (!/^data:/i.test(address)) return false;
  const head = decodeUrlText(address.slice(0, 2 * headBytes).replace(/%.?$/, "")).replaceAll(/\s/g, "");
  const [, content] = /^data:[^,]*;base64,([a-z\d+/]+)/i.exec(head) ?? [];
  return !content || isTooMuch(decodeBase64(content.slice(0, content.length - (content.length % 4))));
}

/** Hardly any photograph has more points. */
const mostPoints = 62_000_000;

export function hasTooManyPoints({ width, height }: Readonly<Record<"width" | "height", number>>): boolean {
  return width * height > mostPoints;
}

/** Tells whether the page may draw all of a picture that somebody else's server has answered with. */
export async function isQuicklyDrawn(file: Blob): Promise<boolean> {
  const size = sniffImageSize(new Uint8Array(await file.slice(0, mostHeadBytes).arrayBuffer()));
  return !/svg/i.test(file.type) && !(size && hasTooManyPoints(size));
}

/** The picture itself, or a smaller one in the place of a vast one. */
export async function withinMeasure(file: Blob): Promise<Blob> {
  if (!isTooMuch(new Uint8Array(await file.slice(0, headBytes).arrayBuffer()))) return file;
  const answer = await worker.ask({ file, targetBytes: Infinity });
  if (answer instanceof Blob) return answer;
  throw new Error(answer);
}

/** Photographs are unfolded only as far as one sees them. */
function isTooMuch(head: Uint8Array): boolean {
  const size = sniffImageSize(head);
  return size !== undefined && size.type !== "jpeg" && size.width * size.height > most;
}

const limitMs = 10_000;

/** One after the other: each takes a gigabyte. */
const worker = new TimedWorker<ShrinkRequest, ShrinkAnswer>(
  workerHelper(
    () => new Worker(new URL("./uploads/shrink-image.worker.ts", import.meta.url), { type: "module" }),
  ),
  limitMs,
);
