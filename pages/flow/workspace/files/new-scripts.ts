import { nextName } from "#/base/free-name";
import { posixPath } from "#/base/posix-path";
import type { WorkspaceFiles } from "./workspace-files";

const folderName = "scriptlets";

/**
 * Writes scripts beside a flow, each under the next free name. Have one of these for all that come together: it looks through
 * the project's files once.
 */
export class NewScripts {
  readonly #files: WorkspaceFiles;
  readonly #folder: string;
  readonly #taken: Set<string>;

  constructor(files: WorkspaceFiles, flowDir: string) {
    this.#files = files;
    this.#folder = posixPath.join(flowDir, folderName);
    const start = this.#folder.length + 1;
    this.#taken = new Set(files.pathsIn(this.#folder).map((path) => path.slice(start).split("/")[0]!));
  }

  /** Answers the path from the flow's folder. */
  write(extension: string, text: string): string {
    const name = nextName("+scriptlet#0", (own) => this.#taken.has(own + extension)) + extension;
    this.#taken.add(name);
    this.#files.write(posixPath.join(this.#folder, name), text);
    return posixPath.join(folderName, name);
  }

  /** Writes the text of another script. */
  copy(path: string): string {
    return this.write(posixPath.extname(path), this.#files.read(path) ?? "");
  }
}
