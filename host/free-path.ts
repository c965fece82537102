import { readdir } from "node:fs/promises";
import path from "node:path";
import { dedupeFileName } from "#/base/saved-media/file-name";

/** A path in the folder at which nothing lies yet: the name itself, or the name with a number. */
export async function freePath(folder: string, name: string): Promise<string> {
  const used = new Set((await readdir(folder)).map((entry) => entry.toLowerCase()));
  return path.join(folder, dedupeFileName(used, name));
}
