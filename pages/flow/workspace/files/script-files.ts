import { nextName } from "#/base/free-name";
import { posixPath } from "#/base/posix-path";
import type { WorkspaceFiles } from "./workspace-files";

const folderName = "scriptlets";

/** Writes a script under the next free name beside a flow, and answers its path from the flow's folder. */
export function writeNewScript(
  files: WorkspaceFiles,
  flowDir: string,
  extension: string,
  text: string,
): string {
  const pathOf = (name: string) => posixPath.join(folderName, name + extension);
  const name = nextName("+scriptlet#0", (own) => files.exists(posixPath.join(flowDir, pathOf(own))));
  files.write(posixPath.join(flowDir, pathOf(name)), text);
  return pathOf(name);
}

/** Copies a script to the next free name beside a flow, and answers its path from the flow's folder. */
export function duplicateScript(files: WorkspaceFiles, flowDir: string, path: string): string {
  return writeNewScript(files, flowDir, posixPath.extname(path), files.read(path) ?? "");
}
