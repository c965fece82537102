import { RequestError } from "#/pages/client/request-error";
import { EntryNameError } from "./entry-name";
import { type FileEntry, isFolder } from "./file-entry";
import type { ObjectStorage } from "./object-storage";

/** As many keys as the storage lists or deletes at once. */
const mostKeys = 1000;
const copiesAtOnce = 100;

/** The paths of all objects below a prefix, or of those that lie directly there. */
export async function listPaths(storage: ObjectStorage, prefix: string, isFlat = false): Promise<string[]> {
  const paths: string[] = [];
  let from: string | undefined;
  do {
    const page = await storage.list({ prefix, isFlat, from, limit: mostKeys });
    paths.push(...page.objects.map(({ path }) => path));
    from = page.next;
  } while (from !== undefined);
  return paths;
}

/** Deletes files, and folders with all that they hold. Answers what the storage has kept. */
export async function deleteEntries(
  storage: ObjectStorage,
  entries: readonly FileEntry[],
): Promise<readonly string[]> {
  const paths: string[] = [];
  for (const entry of entries)
    paths.push(...(isFolder(entry) ? await listPaths(storage, entry.key) : [entry.key]));
  return deletePaths(storage, paths);
}

/**
 * Gives a file or a folder another path. The storage can only copy and delete: when it can't copy everything, the copies go
 * again.
 */
export async function moveEntry(storage: ObjectStorage, entry: FileEntry, path: string): Promise<void> {
  if (await exists(storage, path)) throw new EntryNameError("taken", path.split("/").findLast(Boolean)!);
  // A folder that nothing marks and nothing lies in is gone already.
  const sources = isFolder(entry) ? await listPaths(storage, entry.key) : [entry.key];
  const copies: string[] = [];
  try {
    for (let start = 0; start < sources.length; start += copiesAtOnce) {
      const outcomes = await Promise.allSettled(
        sources.slice(start, start + copiesAtOnce).map(async (source) => {
          const copy = path + source.slice(entry.key.length);
          await storage.copy(source, copy);
          copies.push(copy);
        }),
      );
      const failure = outcomes.find((outcome) => outcome.status === "rejected");
      if (failure) throw failure.reason;
    }
  } catch (error) {
    await deletePaths(storage, copies).catch((problem: unknown) => {
      console.warn("[CloudStorageStore] copies stay", problem);
    });
    throw error;
  }
  const kept = await deletePaths(storage, sources);
  if (kept.length > 0) throw refusalToDelete(kept);
}

export function refusalToDelete(kept: readonly string[]): Error {
  return new RequestError(`The storage has not deleted ${kept.length} objects`, 403);
}

/** A file is there by itself; a folder also by what lies in it. */
async function exists(storage: ObjectStorage, path: string): Promise<boolean> {
  const { objects } = await storage.list({ prefix: path, limit: 1 });
  return objects.length > 0 && (path.endsWith("/") || objects[0]!.path === path);
}

async function deletePaths(storage: ObjectStorage, paths: readonly string[]): Promise<string[]> {
  const kept: string[] = [];
  for (let start = 0; start < paths.length; start += mostKeys) {
    kept.push(...(await storage.delete(paths.slice(start, start + mostKeys))));
  }
  return kept;
}
