/*
 * Finds the icon for an entry: folders have their own, files are looked up by their ending, and
 * the rest share a general one. The table is written by icon and turned once, at load, into a map
 * by ending.
 */
import { type FileEntry, isFolder } from "../data/file-entry";

const extensionsByIcon = {
  "i-hugeicons:ppt-01": "ppt pptx",
  "i-hugeicons:doc-01": "doc docx",
  "i-hugeicons:pdf-01": "pdf",
  "i-hugeicons:image-02": "jpg png gif jpeg svg bmp eps",
  "i-hugeicons:video-01": "mp4 avi mov wmv 3gp mkv flv f4v rmvb webm",
  "i-hugeicons:music-note-01": "aac mp3 wave wma flac",
  "i-hugeicons:java-script": "js",
  "i-hugeicons:python": "py",
  "i-hugeicons:typescript-01": "ts",
  "i-hugeicons:xls-01": "xlsx xls xlsm",
  "i-hugeicons:csv-01": "csv",
  "i-hugeicons:zip-01": "zip rar 7z",
};

/**
 * "ppt pptx" becomes two pairs with the same icon. An ending listed under two icons would keep the
 * later one.
 */
const iconsByExtension = new Map(
  Object.entries(extensionsByIcon).flatMap(([icon, extensions]) =>
    extensions.split(" ").map((extension) => [extension, icon] as const),
  ),
);

/** The class of the icon that tells what an entry is. */
export function fileIconOf(entry: Pick<FileEntry, "key" | "fileName">): string {
  if (isFolder(entry)) return "i-hugeicons:folder-01";
  // Only the last ending counts, in lower case as in the table: "Report.PDF" gives "pdf". A name
  // without one gives "", which has no icon of its own.
  const extension = /\.(\w+)$/.exec(entry.fileName)?.[1]?.toLowerCase() ?? "";
  return iconsByExtension.get(extension) ?? "i-hugeicons:file-02";
}
