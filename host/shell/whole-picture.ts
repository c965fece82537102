/*
 * Collects a paused response's body from a stream and then either fulfills the request with all of
 * it or fails the request.
 */
import type { DevToolsSession, Params } from "./devtools";
import { longestPicture } from "./shell";

/** Gives the page a picture when all of it is there, and none that is too long. */
export async function sendWhole(page: DevToolsSession, event: Params): Promise<void> {
  const { requestId, responseStatusCode: responseCode, responseHeaders } = event;
  const { stream: handle } = await page.send("Fetch.takeResponseBodyAsStream", { requestId });
  const pieces: Buffer[] = [];
  let length = 0;
  let isWhole = false;
  // The length is tested between reads, so at most one piece is held beyond the limit.
  while (!isWhole && length <= longestPicture) {
    const { data, base64Encoded, eof } = await page.send("IO.read", { handle });
    const piece = Buffer.from(data, base64Encoded ? "base64" : "utf8");
    pieces.push(piece);
    length += piece.length;
    isWhole = eof;
  }
  // Comes before the decision, so the stream is released on both paths.
  await page.send("IO.close", { handle });
  if (!isWhole) {
    await page.send("Fetch.failRequest", { requestId, errorReason: "BlockedByClient" });
    return;
  }
  const body = Buffer.concat(pieces).toString("base64");
  await page.send("Fetch.fulfillRequest", { requestId, responseCode, responseHeaders, body });
}
