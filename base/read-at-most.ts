import { chunksOf } from "./saved-media/transfer";

/** What a server answers, as a file; nothing where that is longer, as from one that never ends. The transfer ends then. */
export async function readAtMost(longest: number, answer: Response): Promise<Blob | undefined> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  for await (const bytes of chunksOf(answer)) {
    size += bytes.length;
    if (size > longest) return undefined;
    chunks.push(bytes);
  }
  return new Blob(chunks, { type: answer.headers.get("content-type") ?? "" });
}
