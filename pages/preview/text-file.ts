import { readWhole } from "#/pages/client/read-whole";
import { fetchSuccess } from "#/pages/client/request";

/** Fetches a file that lies on the web, in nobody's name. */
export async function fetchFile(address: string): Promise<Blob> {
  return readWhole(await fetchSuccess(address, { send: fetch }));
}

export async function readTextFile(address: string): Promise<string> {
  return (await fetchFile(address)).text();
}
