import { existsSync } from "node:fs";
import { dirname, join } from "node:path";

/** A folder of the cloud. The program may run from its sources, or from a bundle elsewhere in the same checkout. */
export function sourceFolder(name: string, start = import.meta.dirname): string {
  const folder = join(start, "cloud", name);
  if (existsSync(folder)) return folder;
  if (dirname(start) === start) throw new Error(`The folder "cloud/${name}" is missing`);
  return sourceFolder(name, dirname(start));
}
