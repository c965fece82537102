/*
 * Joins files in a worker, and answers with the result and the folders known after it.
 */
import { isListening } from "#/pages/client/timed-worker";
import { FolderHistory } from "./folder-history";
import type { JoinAnswer, JoinQuestion } from "./join-aside";

addEventListener("message", ({ data: { files, known } }: MessageEvent<JoinQuestion>) => {
  const folders = new FolderHistory(known);
  const joined = folders.join(files);
  postMessage({ joined, known: folders.known } satisfies JoinAnswer);
});
// Sent once the listener is in place.
postMessage(isListening);
