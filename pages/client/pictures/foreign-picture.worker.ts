import { TaskQueue } from "#/base/task-queue";
import { readForeignPicture } from "./foreign-picture";

/**
 * Servers that never answer would hold all the connections that the browser has, and none of our services could be asked. Whoever
 * has asked for the older ones may be gone.
 */
const readings = new TaskQueue(20, { newestFirst: true });

addEventListener("message", async ({ data, ports }: MessageEvent<string>) => {
  const answer = await readings.enqueue(() => readForeignPicture(data)).catch(String);
  ports[0]!.postMessage(answer);
});
