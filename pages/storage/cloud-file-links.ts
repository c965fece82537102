import type { CachedLoader } from "#/base/cached-loader";
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import type { WebStore } from "#/pages/session/web-store";
import { cloudFilesOf } from "./data/cloud-files-of";
import { folderEntry } from "./data/file-entry";
import { FileLinks } from "./data/file-links";

/** Addresses under which others can read cloud files for an hour. A folder, which ends with "/", stands for its files. */
export function cloudFileLinks(webStore: WebStore, paths: readonly string[]): Promise<string[]> {
  const { storage } = cloudFilesOf(webStore);
  return new FileLinks(storage).linksOf(
    paths.map((path) => folderEntry(path.slice(USER_STORAGE_PATH.length))),
  );
}

/** An address for each of the user's cloud files that is shown, by its path. It stays the same as long as it serves. */
export function shownCloudFiles(webStore: WebStore): CachedLoader<string, string> {
  return cloudFilesOf(webStore).links;
}
