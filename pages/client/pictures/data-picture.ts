import { decodeBase64 } from "#/base/base64";
import { sleep } from "#/base/sleep";
import { decodeUrlText } from "#/base/url-path";

/** From so many letters on the browser takes its time to read a picture that its own address holds. */
const longFrom = 1_000_000;

/** Some milliseconds of work. Every four letters are three bytes. */
const lettersAtOnce = 1_000_000;

/** Tells whether an address holds a picture, and is so long that the page would stop to show it. */
export function isLongData(address: string): boolean {
  return address.length > longFrom && /^data:/i.test(address);
}

/** By so many bytes most pictures tell their size. */
const headBytes = 600;

/** The first bytes of the picture that an address holds, if it is written as nearly all are. */
export function beginningOf(address: string): Uint8Array | undefined {
  // Browsers pass over line breaks, and decode what is encoded.
  const head = decodeUrlText(address.slice(0, 2 * headBytes).replace(/%.?$/, "")).replaceAll(/\s/g, "");
  const [, content] = /^data:[^,]*;base64,([a-z\d+/]+)/i.exec(head) ?? [];
  return content ? decodeBase64(content.slice(0, content.length - (content.length % 4))) : undefined;
}

/** The picture that such an address holds, read without holding up the page. */
export async function readLongData(address: string): Promise<Blob> {
  const start = address.indexOf(",") + 1;
  const [type = "", ...marks] = address.slice("data:".length, start - 1).split(";");
  const content = decodeUrlText(address.slice(start));
  if (!/^base64$/i.test(marks.at(-1) ?? "")) return new Blob([content], { type });
  const letters = content.replaceAll(/\s/g, ""); // many programs begin a line after every 76
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  for (let from = 0; from < letters.length; from += lettersAtOnce) {
    pieces.push(decodeBase64(letters.slice(from, from + lettersAtOnce)));
    await sleep(0);
  }
  return new Blob(pieces, { type });
}
