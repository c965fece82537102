import { wholeOf } from "#/base/saved-media/transfer";
import { TimedWorker, workerHelper } from "../timed-worker";
import type { ShrinkAnswer, ShrinkRequest } from "../uploads/shrink-image.worker";
import { beginningOf } from "./data-picture";
import { comesInScans, sniffImageSize, sniffPackedProfile } from "./image-size";

/**
 * In points. A picture of 50 KB can have hundreds of millions. The browser has to unfold them all to draw the least of them,
 * and beyond this measure it shows nothing else in that time, even where a picture may come later than what is around it.
 */
export const mostUnfolded = 12_000_000;

/** Hardly any photograph has more points. */
const mostPoints = 62_000_000;

type Size = Readonly<Record<"width" | "height", number>>;

export const hasTooManyPoints = ({ width, height }: Size): boolean => width * height > mostPoints;

/** In bytes. To know the colours of a PNG, browsers unfold all that it tells of them, though 8 KB may become 8 MB. */
const longestProfile = 100_000;

async function hasVastProfile(file: Uint8Array): Promise<boolean> {
  const packed = sniffPackedProfile(file);
  if (!packed) return false;
  let read = 0;
  // In pieces of which none becomes more than the measure.
  const pieces = new ReadableStream<BufferSource>({
    pull(controller) {
      if (read < packed.length) controller.enqueue(packed.slice(read, (read += 100)));
      else controller.close();
    },
  });
  const unpacked = pieces.pipeThrough(new DecompressionStream("deflate"));
  return wholeOf(new Response(unpacked), longestProfile).then(
    () => false,
    () => true,
  );
}

/** Tells whether an address holds such a picture, or one that has to be read to know. */
export function mayBeVast(address: string): boolean {
  if (!/^data:/i.test(address)) return false;
  const head = beginningOf(address);
  if (!head) return true;
  if (sniffPackedProfile(head) !== null) return true;
  const size = sniffImageSize(head); // a photograph may speak of its camera first
  return !size || size.width * size.height > mostUnfolded;
}

/** Keeps a picture that has loaded from being drawn if the page has to read it first. */
export function leaveOutVast(image: HTMLImageElement): boolean {
  const { naturalWidth: width, naturalHeight: height } = image;
  const isVast = hasTooManyPoints({ width, height });
  if (isVast) image.removeAttribute("src");
  return isVast;
}

function isVast(file: Uint8Array): boolean {
  const size = sniffImageSize(file);
  if (!size) return true; // browsers learn new kinds
  if (size.width * size.height <= mostUnfolded) return false;
  return size.type !== "jpeg" || comesInScans(file); // other photographs are unfolded only as far as one sees them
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
  return isVast(bytes) || (await hasVastProfile(bytes)) ? likenessOf(file) : file;
}

/** As large as anybody sees it, and without motion. */
export async function likenessOf(file: Blob): Promise<Blob> {
  const answer = await worker.ask({ file, targetBytes: Infinity, isTransparent: true });
  if (answer instanceof Blob) return answer;
  throw new Error(answer);
}

const limitMs = 10_000;

/** One after the other: each takes a gigabyte. */
const worker = new TimedWorker<ShrinkRequest, ShrinkAnswer>(
  workerHelper(
    () => new Worker(new URL("../uploads/shrink-image.worker.ts", import.meta.url), { type: "module" }),
  ),
  limitMs,
);
