import { randomUUID } from "node:crypto";
import { rename, rm, writeFile } from "node:fs/promises";
import path from "node:path";

/**
 * Writes a file of the user's beside its place and then moves it there. When the content breaks off, nothing is left of
 * it, and a file that was there before is still whole.
 */
export async function writeWhole(
  filePath: string,
  content: string | Uint8Array | AsyncIterable<Uint8Array>,
): Promise<void> {
  const beside = path.join(path.dirname(filePath), `.${randomUUID()}.part`);
  try {
    await writeFile(beside, content);
    await rename(beside, filePath);
  } catch (error) {
    await rm(beside, { force: true }).catch((failure: unknown) => {
      console.error("[SaveToService] Failed to remove partial download:", failure);
    });
    throw error;
  }
}
