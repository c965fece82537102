import type { ObjectPage, StoredObject } from "./object-storage";

/** A file or a folder of the explorer. */
export interface FileEntry {
  /** Its path. A folder's ends with "/". */
  readonly key: string;
  readonly fileName: string;
  /** In bytes; absent for folders. */
  readonly fileSize?: number;
  readonly createAt?: Date;
  /** A folder that is about to be made, whose name is still being written. */
  readonly isNewlyCreated?: boolean;
  /** It is on its way to this path. Until it is there, nothing can be done with it. */
  readonly movingTo?: string | undefined;
}

export function isFolder({ key }: Pick<FileEntry, "key">): boolean {
  return key.endsWith("/");
}

/** What a path alone tells of a file or folder. */
export function folderEntry(path: string): FileEntry {
  return { key: path, fileName: nameOf(path) };
}

export function fileEntry({ path, size, changedAt }: StoredObject): FileEntry {
  return { key: path, fileName: nameOf(path), fileSize: size, createAt: changedAt };
}

/** The rows of one page of a folder. What marks a folder as there is no file. */
export function entriesOf({ folders, objects }: ObjectPage): FileEntry[] {
  return [
    ...folders.map(folderEntry),
    ...objects.filter(({ path }) => !path.endsWith("/")).map(fileEntry),
  ].filter(({ fileName }) => fileName !== "");
}

/** The last segment of a path. */
export function nameOf(path: string): string {
  const end = path.endsWith("/") ? path.length - 1 : path.length;
  return path.slice(path.lastIndexOf("/", end - 1) + 1, end);
}

/** A folder may be named without the "/" at its end. */
export const folderPath = (path: string): string => (path.endsWith("/") ? path : `${path}/`);

/** The folder in which something lies. The root lies in itself. */
export function folderOf(path: string): string {
  return path.slice(0, path.lastIndexOf("/", path.length - 2) + 1) || "/";
}
