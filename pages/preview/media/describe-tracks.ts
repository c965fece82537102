import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";

/** Films that tell about themselves only after so much aren't worth it. */
const mostBytes = 4_000_000;

/** A file of 700 bytes can speak of billions of pictures, which it would take hours to count. */
const limitMs = 2000;

const worker = new TimedWorker<Uint8Array, string | null>(
  workerHelper(() => new Worker(new URL("./describe-tracks.worker.ts", import.meta.url), { type: "module" })),
  limitMs,
);

/** How the tracks of an MP4 file are coded, and how large its picture is. Reads hardly more of it than that takes. */
export async function describeTracks(
  content: AsyncIterable<Uint8Array<ArrayBuffer>>,
): Promise<string | undefined> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  let asked = 0;
  const ask = async () => {
    asked = size;
    return (await worker.ask(await new Blob(chunks).bytes())) ?? undefined;
  };
  for await (const bytes of content) {
    chunks.push(bytes);
    size += bytes.length;
    if (size < 2 * asked) continue;
    const found = await ask();
    if (found !== undefined || size > mostBytes) return found;
  }
  return size > asked ? ask() : undefined;
}
