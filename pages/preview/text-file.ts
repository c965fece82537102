import { chunksOf } from "#/base/saved-media/transfer";
import { fetchSuccess } from "#/pages/client/request";

/** Longer ones are for programs of their own. */
const longestText = 50_000_000;

/** Reads a text that lies on the web, in nobody's name. */
export async function readTextFile(address: string): Promise<string> {
  const decoder = new TextDecoder();
  let text = "";
  for await (const bytes of chunksOf(await fetchSuccess(address, { send: fetch }))) {
    text += decoder.decode(bytes, { stream: true });
    if (text.length > longestText) throw new Error("The file is too long to be shown");
  }
  return text + decoder.decode();
}
