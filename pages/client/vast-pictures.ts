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

/** One that moves is unfolded again for each of its frames, as long as one sees it. */
const mostMoving = 9_000_000;

/** Hardly any photograph has more points. */
const mostPoints = 62_000_000;

type Size = Readonly<Record<"width" | "height", number>>;

export const hasTooManyPoints = ({ width, height }: Size): boolean => width * height > mostPoints;

/** By so many bytes most pictures tell their size. */
const headBytes = 600;

/** Tells whether an address holds such a picture, or one that has to be read to know. */
export function mayBeVast(address: string): boolean {
  if (!/^data:/i.test(address)) return false;
  // Browsers pass over line breaks, and decode what is encoded.
  const head = decodeUrlText(address.slice(0, 2 * headBytes).replace(/%.?$/, "")).replaceAll(/\s/g, "");
  const [, content] = /^data:[^,]*;base64,([a-z\d+/]+)/i.exec(head) ?? [];
  if (!content) return true;
  const bytes = decodeBase64(content.slice(0, content.length - (content.length % 4)));
  const size = sniffImageSize(bytes);
  if (size) return size.type === "jpeg" ? isVast(size, bytes) : size.width * size.height > mostMoving;
  // An AVIF may speak of other things first, and a photograph of its camera.
  return bytes[0] === 0xff || new TextDecoder().decode(bytes.subarray(4, 8)) === "ftyp";
}

function isVast({ width, height, type, isProgressive }: ImageDimensions, file: Uint8Array): boolean {
  // Other photographs are unfolded only as far as one sees them.
  if (type === "jpeg" && !isProgressive) return false;
  const points = width * height;
  return points > mostUnfolded || (points > mostMoving && moves(type, file));
}

function moves(type: ImageDimensions["type"], file: Uint8Array): boolean {
  const text = new TextDecoder("latin1").decode(file);
  if (type === "png") return text.split("IDAT", 1)[0]!.includes("acTL");
  return type === "gif" || (type === "webp" && text.includes("ANIM"));
}

const bytesOf = async (file: Blob) => new Uint8Array(await file.arrayBuffer());

/** Tells whether the page may draw all of a picture that somebody else's server has answered with. */
export async function isQuicklyDrawn(file: Blob): Promise<boolean> {
  const size = sniffImageSize(await bytesOf(file));
  return !/svg/i.test(file.type) && !(size && hasTooManyPoints(size));
}

/** The picture itself, or a smaller one in the place of a vast one. */
export async function withinMeasure(file: Blob): Promise<Blob> {
  const bytes = await bytesOf(file);
  const size = sniffImageSize(bytes);
  if (!size || !isVast(size, bytes)) return file;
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
