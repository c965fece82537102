import { wholeOf } from "#/base/saved-media/transfer";
import { askInTurn } from "#/pages/client/ask-in-turn";
import { fetchSuccess } from "#/pages/client/request";

/** In bytes. Longer ones are for programs of their own. */
const longest = 50_000_000;

/** Fetches a file that lies on the web, in nobody's name. */
export function fetchFile(address: string): Promise<Blob> {
  return askInTurn(address, async (limit) =>
    wholeOf(await fetchSuccess(address, { send: fetch, signal: limit?.signal ?? null }), longest, limit),
  );
}

export async function readTextFile(address: string): Promise<string> {
  return (await fetchFile(address)).text();
}
