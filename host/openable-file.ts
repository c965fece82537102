import { realpath, stat } from "node:fs/promises";
import path from "node:path";
import { openableExtensions } from "#/base/saved-media/openable-extensions";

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
