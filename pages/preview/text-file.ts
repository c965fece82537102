import { chunksOf } from "#/base/saved-media/transfer";
import { fetchSuccess } from "#/pages/client/request";

/** In bytes. Longer ones are for programs of their own. */
const longest = 50_000_000;

export class FileTooLongError extends Error {
  override name = "FileTooLongError";
}

/** Fetches a file that lies on the web, in nobody's name. */
export async function fetchFile(address: string): Promise<Blob> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  for await (const bytes of chunksOf(await fetchSuccess(address, { send: fetch }))) {
    size += bytes.length;
    if (size > longest) throw new FileTooLongError(`More than ${longest} bytes`);
    chunks.push(bytes);
  }
  return new Blob(chunks);
}

export async function readTextFile(address: string): Promise<string> {
  return (await fetchFile(address)).text();
}
