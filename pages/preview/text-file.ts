import { readAtMost } from "#/base/read-at-most";
import { fetchSuccess } from "#/pages/client/request";

/** In bytes. Longer ones are for programs of their own. */
const longest = 50_000_000;

export class FileTooLongError extends Error {
  override name = "FileTooLongError";
}

/** Fetches a file that lies on the web, in nobody's name. */
export async function fetchFile(address: string): Promise<Blob> {
  const file = await readAtMost(longest, await fetchSuccess(address, { send: fetch }));
  if (!file) throw new FileTooLongError(`More than ${longest} bytes`);
  return file;
}

export async function readTextFile(address: string): Promise<string> {
  return (await fetchFile(address)).text();
}
