import { decodeBase64 } from "#/base/base64";
import { decodeUrlText } from "#/base/url-path";
import { type ImageDimensions, sniffImageSize } from "./image-size";
import { TimedWorker, workerHelper } from "./timed-worker";
import type { ShrinkAnswer, ShrinkRequest } from "./uploads/shrink-image.worker";

/**
 * In points. A picture of 50 KB can have hundreds of millions. The browser has to unfold them all to draw the least of them,
 * and shows nothing else in that time.
 */
const mostUnfolded = 25_000_000;

/** Hardly any photograph has more points. */
const mostPoints = 62_000_000;

type Size = Readonly<Record<"width" | "height", number>>;

export const hasTooManyPoints = ({ width, height }: Size): boolean => width * height > mostPoints;

/** By so many bytes most pictures tell their size. */
const headBytes = 600;

/** One that doesn't may tell it only after much about the camera. */
const mostHeadBytes = 200_000;

/** Tells whether an address holds such a picture, or one that has to be read to know. */
export function mayBeVast(address: string): boolean {
  if (!/^data:/i.test(address)) return false;
  // Browsers pass over line breaks, and decode what is encoded.
  const head = decodeUrlText(address.slice(0, 2 * headBytes).replace(/%.?$/, "")).replaceAll(/\s/g, "");
  const [, content] = /^data:[^,]*;base64,([a-z\d+/]+)/i.exec(head) ?? [];
  if (!content) return true;
  const bytes = decodeBase64(content.slice(0, content.length - (content.length % 4)));
  const size = sniffImageSize(bytes);
  // An AVIF may speak of other things first.
  return size ? isVast(size) : new TextDecoder().decode(bytes.subarray(4, 8)) === "ftyp";
}

/** Photographs are unfolded only as far as one sees them. */
function isVast({ width, height, type }: ImageDimensions): boolean {
  return type !== "jpeg" && width * height > mostUnfolded;
}

async function sizeOf(file: Blob): Promise<ImageDimensions | undefined> {
  return sniffImageSize(new Uint8Array(await file.slice(0, mostHeadBytes).arrayBuffer()));
}

/** Tells whether the page may draw all of a picture that somebody else's server has answered with. */
export async function isQuicklyDrawn(file: Blob): Promise<boolean> {
  const size = await sizeOf(file);
  return !/svg/i.test(file.type) && !(size && hasTooManyPoints(size));
}

/** The picture itself, or a smaller one in the place of a vast one. */
export async function withinMeasure(file: Blob): Promise<Blob> {
  const size = await sizeOf(file);
  if (!size || !isVast(size)) return file;
  const answer = await worker.ask({ file, targetBytes: Infinity });
  if (answer instanceof Blob) return answer;
  throw new Error(answer);
}

const limitMs = 10_000;

/** One after the other: each takes a gigabyte. */
const worker = new TimedWorker<ShrinkRequest, ShrinkAnswer>(
  workerHelper(
    () => new Worker(new URL("./uploads/shrink-image.worker.ts", import.meta.url), { type: "module" }),
  ),
  limitMs,
);
