import { decodeBase64 } from "#/base/base64";
import { LruMap } from "#/base/lru-map";
import { noop } from "#/base/noop";
import { decodeUrlText } from "#/base/url-path";
import { comesInScans, sniffBeginning, sniffImageSize, sniffMotion } from "./image-size";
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

/** Photographs and screenshots have no more points for each letter of their addresses. */
const mostInLetter = 25;

/** In points. A text can hold a hundred flat pictures of a few bytes, each within measure. So many are shown as they are. */
let roomForFlat = 30_000_000;
const flatOnes = new LruMap<string, boolean>(300);

function hasRoom(address: string, { width, height }: Size): boolean {
  const points = width * height - mostInLetter * address.length;
  if (points <= 0) return true;
  const fits = flatOnes.get(address) ?? points <= roomForFlat;
  if (fits && !flatOnes.has(address)) roomForFlat -= points;
  flatOnes.set(address, fits);
  return fits;
}

/** By so many bytes most pictures tell their size. */
const headBytes = 600;

/** Tells whether an address holds such a picture, one of many flat ones, or one that has to be read to know. */
export function mayBeVast(address: string): boolean {
  if (!/^data:/i.test(address)) return false;
  // Browsers pass over line breaks, and decode what is encoded.
  const head = decodeUrlText(address.slice(0, 2 * headBytes).replace(/%.?$/, "")).replaceAll(/\s/g, "");
  const [, content] = /^data:[^,]*;base64,([a-z\d+/]+)/i.exec(head) ?? [];
  if (!content) return true;
  const bytes = decodeBase64(content.slice(0, content.length - (content.length % 4)));
  const size = sniffImageSize(bytes);
  if (size) {
    const most = size.type === "jpeg" ? mostUnfolded : mostMoving;
    return size.width * size.height > most || !hasRoom(address, size);
  }
  // An AVIF may speak of other things first, and a photograph of its camera.
  return bytes[0] === 0xff || new TextDecoder().decode(bytes.subarray(4, 8)) === "ftyp";
}

/**
 * Looks at a picture that has loaded from an address that told nothing of its size, and calls back if the page has to read it
 * first. Photographs of many points stay, and nobody waits for them.
 */
export function leaveOutVast(image: HTMLImageElement, address: string, onVast: () => void): void {
  const { naturalWidth: width, naturalHeight: height } = image;
  if (hasTooManyPoints({ width, height })) {
    image.removeAttribute("src"); // before anything of it is drawn
    onVast();
  } else if (width * height > mostMoving) {
    mayMove(address).then(
      (isMoving) => isMoving && onVast(),
      noop, // its host lets nobody read it
    );
  }
}

async function mayMove(address: string): Promise<boolean> {
  const { body } = await fetch(address, { credentials: "omit", referrerPolicy: "no-referrer" });
  return body !== null && (await sniffBeginning(body, sniffMotion)) !== false;
}

function isVast(file: Uint8Array): boolean {
  const size = sniffImageSize(file);
  if (!size) return false;
  const points = size.width * size.height;
  // Other photographs are unfolded only as far as one sees them.
  if (size.type === "jpeg") return points > mostUnfolded && comesInScans(file);
  return points > mostUnfolded || (points > mostMoving && sniffMotion(file) === true);
}

const bytesOf = async (file: Blob) => new Uint8Array(await file.arrayBuffer());

/** Tells whether the page may draw all of a picture that somebody else's server has answered with. */
export async function isQuicklyDrawn(file: Blob): Promise<boolean> {
  const size = sniffImageSize(await bytesOf(file));
  return !/svg/i.test(file.type) && !(size && hasTooManyPoints(size));
}

/** The picture of an address itself, or a smaller one in the place of a vast one. */
export async function withinMeasure(file: Blob, address: string): Promise<Blob> {
  const bytes = await bytesOf(file);
  const size = /^data:/i.test(address) && sniffImageSize(bytes);
  if (!isVast(bytes) && !(size && !hasRoom(address, size))) return file;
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
