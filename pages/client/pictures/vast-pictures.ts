import { TimedWorker, workerHelper } from "../timed-worker";
import type { ShrinkAnswer, ShrinkRequest } from "../uploads/shrink-image.worker";
import { beginningOf } from "./data-picture";
import { sniffImageSize, sniffPackedProfile } from "./image-size";
import { mostUnfolded } from "./picture-measure";

/** Hardly any photograph has more points. */
const mostPoints = 62_000_000;

type Size = Readonly<Record<"width" | "height", number>>;

export const hasTooManyPoints = ({ width, height }: Size): boolean => width * height > mostPoints;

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

/** Tells whether the page may draw all of a picture that somebody else's server has answered with. */
export async function isQuicklyDrawn(file: Blob): Promise<boolean> {
  const size = sniffImageSize(new Uint8Array(await file.arrayBuffer()));
  return !/svg/i.test(file.type) && !(size && hasTooManyPoints(size));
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
