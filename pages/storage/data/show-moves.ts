import type { FileEntry } from "./file-entry";

/** What leaves stays in the list until it has arrived. Nobody is to take the half copy for the whole. */
export function showMoves(
  files: readonly FileEntry[],
  moving: ReadonlyMap<string, string>,
  edited: string | undefined,
): readonly FileEntry[] {
  if (moving.size === 0) return files;
  const coming = new Set(moving.values());
  const isLeaving = ({ key }: FileEntry) => moving.has(key) && key !== edited;
  return files
    .filter(({ key }) => !coming.has(key))
    .map((file) => (isLeaving(file) ? { ...file, movingTo: moving.get(file.key) } : file));
}
