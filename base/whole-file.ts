import { createTurns } from "./in-turn";

/** The file functions that a whole file needs, in the form in which the host's platform has them. */
export interface FileFunctions {
  mkdir(path: string, options: { recursive: true }): Promise<unknown>;
  readFile(path: string, encoding: "utf8"): Promise<string>;
  writeFile(path: string, text: string): Promise<void>;
  rename(from: string, to: string): Promise<void>;
  rm(path: string, options: { force: true }): Promise<void>;
}

/**
 * A text file that readers find whole or not at all: it is written beside its place and then moved there in one step.
 * Writes and removals happen in the order of their calls.
 */
export class WholeFile {
  readonly path: string;
  readonly #folder: string;
  readonly #files: FileFunctions;
  readonly #inTurn = createTurns();

  constructor(folder: string, name: string, files: FileFunctions) {
    this.path = `${folder}/${name}`;
    this.#folder = folder;
    this.#files = files;
  }

  /** The text, or nothing when there is no such file. */
  read(): Promise<string | undefined> {
    return this.#inTurn(async () => {
      try {
        return await this.#files.readFile(this.path, "utf8");
      } catch (error) {
        if ((error as { code?: unknown }).code === "ENOENT") return undefined;
        throw error;
      }
    });
  }

  write(text: string): Promise<void> {
    return this.#inTurn(async () => {
      const beside = `${this.path}.tmp`;
      await this.#files.mkdir(this.#folder, { recursive: true });
      await this.#files.writeFile(beside, text);
      await this.#files.rename(beside, this.path);
    });
  }

  remove(): Promise<void> {
    return this.#inTurn(() => this.#files.rm(this.path, { force: true }));
  }
}
