/*
 * Measures letters away from the page's thread: a message brings a stretch, and the answer is the
 * ranges found unknown in it.
 */
import { isListening } from "#/pages/client/timed-worker";
import { findUnknownLetters } from "./find-unknown-letters";

const context = new OffscreenCanvas(1, 1).getContext("2d")!;
context.font = "200px system-ui, sans-serif"; // so large that hardly two letters measure the same

addEventListener("message", ({ data: stretch }) => postMessage(findUnknownLetters(measure, stretch)));
// Sent after the listener has been added, so that a stretch sent in reply meets it.
postMessage(isListening);

function measure(text: string): string {
  const size = context.measureText(text);
  // Texts count as equal when all five lengths agree to one decimal: 100.01 and 100.04 both give
  // "100.0".
  return [
    size.width,
    size.actualBoundingBoxAscent,
    size.actualBoundingBoxDescent,
    size.actualBoundingBoxLeft,
    size.actualBoundingBoxRight,
  ]
    .map((length) => length.toFixed(1))
    .join(" ");
}
