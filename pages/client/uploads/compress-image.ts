import { TimedWorker, workerHelper } from "../timed-worker";
import type { ShrinkAnswer, ShrinkRequest } from "./shrink-image.worker";

interface NamedFile {
  readonly file: Blob;
  readonly fileName: string;
}

/** Makes a picture smaller: answers the first version within the target, or else the smallest of all. */
type Shrink = (request: ShrinkRequest, signal?: AbortSignal) => Promise<Blob>;

const targetBytes = 2_900_000;
/** The upload service takes no larger picture. */
const hardLimitBytes = 3_000_000;

const compressible = /^(avif|bmp|jpe?g|png|webp)$/;

/** Tells whether a file is a picture that must be made smaller before it is uploaded. */
export function needsImageCompression({ file, fileName }: NamedFile): boolean {
  const [, type = ""] = /^image\/(.+)$/.exec(file.type.toLowerCase()) ?? [];
  const [, extension = ""] = /\.([a-z0-9]+)$/.exec(fileName.trim().toLowerCase()) ?? [];
  return file.size > targetBytes && (compressible.test(type) || compressible.test(extension));
}

/**
 * Encodes a large picture anew, as JPEG, until it is small enough to be uploaded; any other file stays as it is. Fails
 * when no version of the picture is small enough.
 */
export async function compressImage(
  original: NamedFile,
  signal?: AbortSignal,
  shrink: Shrink = shrinkInWorker,
): Promise<NamedFile> {
  if (!needsImageCompression(original)) return original;
  signal?.throwIfAborted();
  const { file, fileName } = original;
  const smaller = await shrink({ file, targetBytes }, signal);
  if (file.size <= Math.min(smaller.size, hardLimitBytes)) return original;
  if (smaller.size <= hardLimitBytes) return { file: smaller, fileName: renameToJpg(fileName) };
  throw new Error(
    `Image is larger than ${formatSize(hardLimitBytes)} and could not be compressed automatically. ` +
      `Best compressed size: ${formatSize(smaller.size)}.`,
  );
}

/** Nobody waits longer for a picture. */
const limitMs = 60_000;

/** Typing goes on meanwhile. */
const shrinkInWorker: Shrink = async (request, signal) => {
  const worker = new TimedWorker<ShrinkRequest, ShrinkAnswer>(
    workerHelper(() => new Worker(new URL("./shrink-image.worker.ts", import.meta.url), { type: "module" })),
    limitMs,
  );
  try {
    const answer = await worker.ask(request, signal);
    if (answer instanceof Blob) return answer;
    throw new Error(answer);
  } finally {
    worker.dispose();
  }
};

function renameToJpg(fileName: string): string {
  return `${fileName.trim().replace(/\.[a-z0-9]+$/i, "") || "image"}.jpg`;
}

function formatSize(bytes: number): string {
  return `${(bytes / 2 ** 20).toFixed(1)} MB`;
}
