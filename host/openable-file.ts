import { realpath, stat } from "node:fs/promises";
import path from "node:path";

/** Files that show something when they are opened. A file of any other kind may run as a program. */
const openableExtensions = new Set([
  ...["txt", "md", "log", "csv", "tsv", "json", "jsonl", "yaml", "yml", "xml", "pdf", "rtf", "epub"],
  ...["doc", "docx", "xls", "xlsx", "ppt", "pptx", "odt", "ods", "odp", "pages", "numbers", "key"],
  ...["png", "jpg", "jpeg", "gif", "webp", "bmp", "tif", "tiff", "ico", "avif", "heic", "heif", "svg", "psd"],
  ...["mp3", "wav", "ogg", "oga", "opus", "flac", "aac", "m4a", "weba", "mid", "srt", "vtt"],
  ...["mp4", "m4v", "mov", "webm", "mkv", "avi", "mpeg", "mpg", "ogv", "3gp"],
  ...["zip", "tar", "gz", "tgz", "bz2", "xz", "7z", "rar", "zst"],
]);

/** Tells whether opening a path only shows something. */
export async function isOpenable(file: string, platform: NodeJS.Platform): Promise<boolean> {
  try {
    // A link may carry a harmless name and lead to a program.
    const target = await realpath(file);
    const extension = path.extname(target).slice(1).toLowerCase();
    // On macOS a program is a folder whose name has an extension.
    if ((await stat(target)).isDirectory()) return platform !== "darwin" || extension === "";
    return openableExtensions.has(extension);
  } catch {
    return false; // there is nothing, or nothing that may be read
  }
}
