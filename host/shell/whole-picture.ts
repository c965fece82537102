import type { DevToolsSession, Params } from "./devtools";

/** More than photographs have. */
const longest = 50_000_000;

/**
 * Whether a picture may go on without end, or nearly. The browser reads some kinds anew with each piece that arrives, so such a
 * picture stops the page that shows it for good.
 */
export function mayBeEndless({ responseStatusCode, responseHeaders }: Params): boolean {
  const headers = (responseHeaders ?? []) as readonly { name: string; value: string }[];
  const length = headers.find(({ name }) => name.toLowerCase() === "content-length")?.value;
  // Browsers show the picture of an answer that says "not found", too. One that leads elsewhere has none.
  const hasPicture = responseStatusCode < 300 || responseStatusCode >= 400;
  return hasPicture && !(Number(length ?? Infinity) <= longest);
}

/** Gives the page a picture when all of it is there, and none that is too long. */
export async function sendWhole(page: DevToolsSession, event: Params): Promise<void> {
  const { requestId, responseStatusCode: responseCode, responseHeaders } = event;
  const { stream: handle } = await page.send("Fetch.takeResponseBodyAsStream", { requestId });
  const pieces: Buffer[] = [];
  let length = 0;
  let isWhole = false;
  while (!isWhole && length <= longest) {
    const { data, base64Encoded, eof } = await page.send("IO.read", { handle });
    const piece = Buffer.from(data, base64Encoded ? "base64" : "utf8");
    pieces.push(piece);
    length += piece.length;
    isWhole = eof;
  }
  await page.send("IO.close", { handle });
  if (!isWhole)
    return void (await page.send("Fetch.failRequest", { requestId, errorReason: "BlockedByClient" }));
  const body = Buffer.concat(pieces).toString("base64");
  await page.send("Fetch.fulfillRequest", { requestId, responseCode, responseHeaders, body });
}
