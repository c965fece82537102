/*
 * Answers each question with one result of `checkBySchema`, and posts `isListening` once its
 * listener is in place.
 */
import { isListening } from "#/pages/client/timed-worker";
import { checkBySchema, type SchemaQuestion } from "./check-by-schema";

addEventListener("message", ({ data }: MessageEvent<SchemaQuestion>) => postMessage(checkBySchema(data)));
postMessage(isListening);
