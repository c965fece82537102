/*
 * Lists, creates, copies, renames and removes manifests, scripts and their folders for clients of
 * the connection. All of it works on one shared WorkspaceFiles, and reads go through the same etag
 * check as those of the file service. Methods that create something choose a free name first and
 * answer the path or name they really used, so callers must go on with the answer and not with
 * what they asked for.
 */
import { nextName } from "#/base/free-name";
import { posixPath } from "#/base/posix-path";
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceId } from "#/channel/service-id";
import { PACKAGE_STORE_PATHS } from "#/pages/client/workspace-paths";
import type { ManifestType } from "../../model/package-files";
import { NewScripts } from "../files/new-scripts";
import type { WorkspaceFiles } from "../files/workspace-files";
import { type ReadFileResult, readWithEtag } from "./file-service";

export const MANIFEST_SERVICE_ID: ServiceId<ManifestFileService> = "zv/service-manifest";

interface ManifestListEntry {
  readonly name: string;
  readonly path: string;
  /**
   * True when the caller's etag still fits, so that the text needn't be sent again.
   */
  readonly stat: Exclude<ReadFileResult, undefined>;
}

/** Manifests with the folders that they lie in. */
interface ManifestFileService {
  init(): Promise<{ readonly searchPaths: typeof PACKAGE_STORE_PATHS }>;
  listManifests(
    folder: string,
    type: ManifestType,
    knownEtags?: Readonly<Record<string, string>>,
  ): Promise<readonly ManifestListEntry[]>;
  listManifestNames(folder: string, type: ManifestType): Promise<readonly string[]>;
  nextManifestFile(
    folder: string,
    type: ManifestType,
    prefix: string,
    text?: string,
  ): Promise<{ readonly manifestPath: string; readonly stat: ReadFileResult }>;
  produceNextDirName(folder: string, prefix: string): Promise<string>;
  readFile(path: string, knownEtag?: string): Promise<ReadFileResult>;
  removeFileDir(path: string): Promise<void>;
  /** Answers where the copy is: its name tells that it is one when the target exists. */
  copyFileDir(from: string, to: string): Promise<string>;
  renameFileDir(from: string, to: string): Promise<string>;
  writeScriptletFile(flowDir: string, extension: string, text: string): Promise<string>;
  produceNextFileName(folder: string, prefix: string, extension: string): Promise<string>;
  duplicateScriptletFile(flowDir: string, path: string): Promise<string>;
  fileDirExists(path: string): Promise<boolean>;
}

export class WebManifestService extends ConnectionService implements ManifestFileService {
  readonly #files: WorkspaceFiles;

  constructor(files: WorkspaceFiles) {
    super(MANIFEST_SERVICE_ID);
    this.#files = files;
  }

  async init(): Promise<{ readonly searchPaths: typeof PACKAGE_STORE_PATHS }> {
    return { searchPaths: PACKAGE_STORE_PATHS };
  }

  async listManifests(
    folder: string,
    type: ManifestType,
    knownEtags: Readonly<Record<string, string>> = {},
  ): Promise<readonly ManifestListEntry[]> {
    const listed = await this.#files.listManifests(folder, type);
    const entries = listed.map(async ({ name, path }) => {
      // Own keys alone count, so a name inherited from Object.prototype is never taken for an
      // etag.
      const known = Object.hasOwn(knownEtags, path) ? knownEtags[path] : undefined;
      const stat = await readWithEtag(this.#files, path, known);
      // A file that can't be read any more after the listing gives an empty array, which flat()
      // drops. An unchanged one has the stat true and stays in the list.
      return stat ? { name, path, stat } : [];
    });
    return (await Promise.all(entries)).flat();
  }

  async listManifestNames(folder: string, type: ManifestType): Promise<readonly string[]> {
    return this.#files.manifestNames(folder, type);
  }

  async nextManifestFile(
    folder: string,
    type: ManifestType,
    prefix: string,
    text = "",
  ): Promise<{ readonly manifestPath: string; readonly stat: ReadFileResult }> {
    const name = await this.produceNextDirName(folder, prefix);
    const manifestPath = posixPath.join(folder, name, `${type}.zv.yaml`);
    this.#files.write(manifestPath, text);
    // Read without a known etag, so the stat holds the content and its etag, never true.
    return { manifestPath, stat: await this.readFile(manifestPath) };
  }

  produceNextDirName(folder: string, prefix: string): Promise<string> {
    return this.produceNextFileName(folder, prefix, "");
  }

  readFile(path: string, knownEtag?: string): Promise<ReadFileResult> {
    return readWithEtag(this.#files, path, knownEtag);
  }

  async removeFileDir(path: string): Promise<void> {
    this.#files.remove(path);
  }

  async copyFileDir(from: string, to: string): Promise<string> {
    // An existing target is never overwritten: copying to flows/new gives flows/new the first time
    // and flows/new-copy the second, and a taken __init__.py gives __init__-copy.py.
    const target = this.#files.freePath(to);
    // A missing source leaves an empty file at the target, so the answered path is written either
    // way.
    if (this.#files.exists(from)) this.#files.copy(from, target);
    else this.#files.write(target, "");
    return target;
  }

  async renameFileDir(from: string, to: string): Promise<string> {
    const target = await this.copyFileDir(from, to);
    // Removed only once the copy has succeeded; if copying throws, the source is still there.
    this.#files.remove(from);
    return target;
  }

  async writeScriptletFile(flowDir: string, extension: string, text: string): Promise<string> {
    return new NewScripts(this.#files, flowDir).write(extension, text);
  }

  async produceNextFileName(folder: string, prefix: string, extension: string): Promise<string> {
    // Counting starts after #0, so the first free name is "+slotflow#1", and "+slotflow#2" once
    // that exists. The extension serves the check alone: a .py file doesn't block the same name
    // for .js. Nothing is reserved, so asking again before the file is written gives the same
    // name.
    return nextName(`${prefix}#0`, (name) => this.#files.exists(posixPath.join(folder, name + extension)));
  }

  async duplicateScriptletFile(flowDir: string, path: string): Promise<string> {
    return new NewScripts(this.#files, flowDir).copy(path);
  }

  async fileDirExists(path: string): Promise<boolean> {
    return this.#files.exists(path);
  }
}
