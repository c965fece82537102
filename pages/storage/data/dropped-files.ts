/** A file with its place below the folder that takes it, such as "photos/2024/lake.jpg". */
export interface FolderFile {
  readonly file: File;
  readonly relativePath: string;
}

/** What systems leave in folders for themselves. */
const ignoredNames = new Set([".DS_Store"]);

/**
 * The dropped files, and those in dropped folders. Call it while the drop is being told: afterwards the browser has
 * forgotten what was dropped.
 */
export async function walkDataTransferItems({ items }: DataTransfer): Promise<FolderFile[]> {
  const dropped = [...items].flatMap((item) => {
    if (item.kind !== "file") return [];
    const entry = item.webkitGetAsEntry();
    const file = item.getAsFile();
    if (entry?.isDirectory) return readFolder(entry as FileSystemDirectoryEntry, entry.name);
    return file ? Promise.resolve([{ file, relativePath: file.name }]) : [];
  });
  return (await Promise.all(dropped)).flat();
}

/** The files of a folder that was picked. */
export function collectFolderInputFiles(files: Iterable<File>): FolderFile[] {
  return [...files]
    .filter(({ name }) => !ignoredNames.has(name))
    .map((file) => ({ file, relativePath: file.webkitRelativePath || file.name }));
}

async function readFolder(folder: FileSystemDirectoryEntry, path: string): Promise<FolderFile[]> {
  const reader = folder.createReader();
  const files: FolderFile[] = [];
  for (;;) {
    // The browser hands out a hundred at a time, and none when there are no more.
    const entries = await new Promise<FileSystemEntry[]>((resolve, reject) => {
      reader.readEntries(resolve, reject);
    });
    if (entries.length === 0) return files;
    for (const entry of entries) {
      if (ignoredNames.has(entry.name)) continue;
      const relativePath = `${path}/${entry.name}`;
      if (entry.isDirectory) {
        // No call takes hundreds of thousands of files, as some programs keep them.
        for (const file of await readFolder(entry as FileSystemDirectoryEntry, relativePath))
          files.push(file);
      } else files.push({ file: await fileOf(entry as FileSystemFileEntry), relativePath });
    }
  }
}

function fileOf(entry: FileSystemFileEntry): Promise<File> {
  return new Promise((resolve, reject) => {
    entry.file(resolve, reject);
  });
}
