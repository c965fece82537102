import { RequestError } from "#/pages/client/request-error";
import { type FileEntry, isFolder } from "./file-entry";
import type { ListedObject, ObjectQuery, ObjectStorage } from "./object-storage";

/** As many keys as the storage lists or deletes at once. */
const mostKeys = 1000;

/** All objects below a prefix, or those that lie directly there. */
export async function listObjects(
  storage: ObjectStorage,
  query: Pick<ObjectQuery, "prefix" | "isFlat">,
): Promise<ListedObject[]> {
  const found: ListedObject[] = [];
  let from: string | undefined;
  do {
    const { objects, next } = await storage.list({ ...query, from, limit: mostKeys });
    found.push(...objects);
    from = next;
  } while (from !== undefined);
  return found;
}

/** Deletes files, and folders with all that they hold. Answers what the storage has kept. */
export async function deleteEntries(
  storage: ObjectStorage,
  entries: readonly FileEntry[],
): Promise<readonly string[]> {
  const paths: string[] = [];
  for (const entry of entries) {
    const found = isFolder(entry) ? await listObjects(storage, { prefix: entry.key }) : [{ path: entry.key }];
    for (const { path } of found) paths.push(path); // no call takes hundreds of thousands of them
  }
  return deletePaths(storage, paths);
}

/** Answers what the storage has kept. */
export async function deletePaths(storage: ObjectStorage, paths: readonly string[]): Promise<string[]> {
  const kept: string[] = [];
  for (let start = 0; start < paths.length; start += mostKeys) {
    kept.push(...(await storage.delete(paths.slice(start, start + mostKeys))));
  }
  return kept;
}

export function refusalToDelete(kept: readonly string[]): Error {
  return new RequestError(`The storage has not deleted ${kept.length} objects`, 403);
}

/** A file is there by itself; a folder also by what lies in it. */
export async function isThere(storage: ObjectStorage, path: string): Promise<boolean> {
  const { objects } = await storage.list({ prefix: path, limit: 1 });
  return objects.length > 0 && (path.endsWith("/") || objects[0]!.path === path);
}
