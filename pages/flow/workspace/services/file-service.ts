import { sha1Hex } from "#/base/sha1-hex";
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceId } from "#/channel/service-id";
import type { WorkspaceFiles } from "../files/workspace-files";

export const FILE_SERVICE_ID: ServiceId<FileService> = "zv/service-file";

/** Nothing for a file that isn't there, and true when the caller knows its text already. */
export type ReadFileResult = { readonly content: string; readonly etag: string } | true | undefined;

/** The files of the workspace. Paths outside the open package can be read at most. */
interface FileService {
  readFile(path: string, knownEtag?: string): Promise<ReadFileResult>;
  /** Writes a file unless there is one, and answers its etag when it did. */
  ensureFile(path: string, text: string): Promise<string | undefined>;
  writeToFile(path: string, text: string): Promise<void>;
  copyFilesToMount(paths: readonly string[]): Promise<readonly string[]>;
  readdir(folder: string): Promise<readonly string[]>;
  rm(path: string): Promise<void>;
  cp(from: string, to: string): Promise<void>;
}

export class WebFileService extends ConnectionService implements FileService {
  readonly #files: WorkspaceFiles;

  constructor(files: WorkspaceFiles) {
    super(FILE_SERVICE_ID);
    this.#files = files;
  }

  readFile(path: string, knownEtag?: string): Promise<ReadFileResult> {
    return readWithEtag(this.#files, path, knownEtag);
  }

  async ensureFile(path: string, text: string): Promise<string | undefined> {
    if (this.#files.read(path) !== undefined) return undefined;
    this.#files.write(path, text);
    return sha1Hex(text);
  }

  async writeToFile(path: string, text: string): Promise<void> {
    this.#files.write(path, text);
  }

  async copyFilesToMount(): Promise<readonly string[]> {
    console.warn("WebFileService.copyFilesToMount is not supported in web environment.");
    return [];
  }

  async readdir(folder: string): Promise<readonly string[]> {
    return this.#files.list(folder);
  }

  async rm(path: string): Promise<void> {
    this.#files.remove(path);
  }

  async cp(from: string, to: string): Promise<void> {
    this.#files.copy(from, to);
  }
}

/** The etag is the digest of the text. */
export async function readWithEtag(
  files: WorkspaceFiles,
  path: string,
  knownEtag: string | undefined,
): Promise<ReadFileResult> {
  const content = files.read(path);
  if (content === undefined) return undefined;
  const etag = await sha1Hex(content);
  return etag === knownEtag || { content, etag };
}
