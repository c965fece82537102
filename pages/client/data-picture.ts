import { decodeBase64 } from "#/base/base64";
import { sleep } from "#/base/sleep";

/** From so many letters on the browser takes its time to read a picture that its own address holds. */
const longFrom = 1_000_000;

/** Some milliseconds of work. Every four letters are three bytes. */
const lettersAtOnce = 1_000_000;

/** Tells whether an address holds a picture, and is so long that the page would stop to show it. */
export function isLongData(address: string): boolean {
  return address.length > longFrom && /^data:[^,]{0,100};base64,/i.test(address.slice(0, 200));
}

/** The picture that such an address holds, read without holding up the page. */
export async function readLongData(address: string): Promise<Blob> {
  const start = address.indexOf(",") + 1;
  const [type] = address.slice("data:".length, start - 1).split(";");
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  for (let from = start; from < address.length; from += lettersAtOnce) {
    pieces.push(decodeBase64(address.slice(from, from + lettersAtOnce)));
    await sleep(0);
  }
  return new Blob(pieces, { type: type! });
}
