import { wholeOf } from "#/base/saved-media/transfer";
import type { SilenceLimit } from "#/base/silence-limit";
import { isVast } from "./picture-measure";

/** A picture that has been read before it is shown. */
export interface ReadPicture {
  readonly file: Blob;
  /** The page should show a smaller one. */
  readonly isVast: boolean;
}

/** In bytes. A picture that never ended would fill the disk. */
const longest = 50_000_000;

/** Reads a picture that lies elsewhere. Whoever has chosen the address learns neither who looks nor where from. */
export async function readForeignPicture(address: string, limit: SilenceLimit): Promise<ReadPicture> {
  const answer = await fetch(address, {
    credentials: "omit",
    referrerPolicy: "no-referrer",
    signal: limit.signal,
  });
  if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
  const file = await wholeOf(answer, longest, limit);
  return { file, isVast: await isVast(file) };
}
