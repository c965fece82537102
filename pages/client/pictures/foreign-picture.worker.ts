/*
 * Reads each picture whose address arrives, and answers on the port that came with it.
 */
import { askStrangerInTurn } from "../turns-of-strangers";
import { readForeignPicture } from "./foreign-picture";

const patienceMs = 20_000;

addEventListener("message", async ({ data, ports }: MessageEvent<string>) => {
  const read = askStrangerInTurn((limit) => readForeignPicture(data, limit), patienceMs);
  // A failure is answered as text, which the asker tells from a picture by its type.
  ports[0]!.postMessage(await read.catch(String));
});
