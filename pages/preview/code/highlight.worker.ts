/*
 * Turns code that comes as a message into coloured pieces and posts them back, or null for an
 * unknown language.
 */
import { isListening } from "#/pages/client/timed-worker";
import type { WrittenCode } from "./code-colours";
import { colouredPieces } from "./coloured-pieces";
import { highlight } from "./highlighter";

addEventListener("message", ({ data: { code, language } }: MessageEvent<WrittenCode>) => {
  const markup = highlight(code, language);
  postMessage(markup === undefined ? null : colouredPieces(markup));
});
// Comes last, when the listener is in place.
postMessage(isListening);
