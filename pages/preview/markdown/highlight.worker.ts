/*
 * Answers a message with what highlighting gives, or null, and posts isListening once the handler
 * is set.
 */
import { isListening } from "#/pages/client/timed-worker";
import type { WrittenCode } from "./code-colours";
import { highlight } from "./highlighter";

addEventListener("message", ({ data: { code, language } }: MessageEvent<WrittenCode>) =>
  postMessage(highlight(code, language) ?? null),
);
postMessage(isListening);
