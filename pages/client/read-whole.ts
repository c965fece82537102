import { chunksOf } from "#/base/saved-media/transfer";

/** In bytes. Longer files are for programs of their own. */
const longest = 50_000_000;

export class FileTooLongError extends Error {
  override name = "FileTooLongError";
}

/** All that a server answers, unless it goes on for too long: some never end. */
export async function readWhole(answer: Response): Promise<Blob> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  for await (const bytes of chunksOf(answer)) {
    size += bytes.length;
    if (size > longest) throw new FileTooLongError(`More than ${longest} bytes`);
    chunks.push(bytes);
  }
  return new Blob(chunks, { type: answer.headers.get("content-type") ?? "" });
}
