/*
 * Tells clients about the open workspace: its name and folder, its package manifest, and where
 * resources and task scripts lie. Paths named in a manifest are taken from that manifest's folder.
 * Resources are then answered relative to the workspace, but entry scripts with their full path,
 * and only when they exist.
 */
import { posixPath } from "#/base/posix-path";
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceId } from "#/channel/service-id";
import { workspacePath } from "#/pages/client/workspace-paths";
import type { WorkspaceFiles } from "../files/workspace-files";
import type { ProjectStore } from "../project/project-store";
import { type ReadFileResult, readWithEtag } from "./file-service";
import { notImplemented } from "./not-implemented";

export const workspaceInfoServiceId: ServiceId<WorkspaceInfoService> = "zv/service-zv-workspace";

interface WorkspaceInfo {
  readonly name: string;
  readonly workspaceDir: string;
  readonly packageManifestPath: string;
  readonly packageManifestFileStat: ReadFileResult;
}

interface ResourcePlace {
  readonly resourcePath: string;
  /** The manifest that names the resource. */
  readonly manifestPath: string;
}

interface WorkspaceInfoService {
  getWorkspaceInfo(): Promise<WorkspaceInfo>;
  removeBlockRender(blockName: string): Promise<void>;
  /** Answers the path from the workspace's folder. */
  resolveResource(resourcePath: string, manifestPath: string): Promise<string>;
  resolveResources(places: readonly ResourcePlace[]): Promise<readonly ResourcePlace[]>;
  /** Answers the script that a task block runs, if there is one. */
  getTaskEntryPath(manifestPath: string, executorName: string, entry?: string): Promise<string | undefined>;
}

/**
 * An executor that isn't listed here has no default entry, so its tasks need to name one.
 */
const defaultEntries = new Map([
  ["nodejs", "index.js"],
  ["python", "__init__.py"],
]);

export class WebWorkspaceInfoService extends ConnectionService implements WorkspaceInfoService {
  readonly removeBlockRender = notImplemented;

  readonly #project: ProjectStore;
  readonly #files: WorkspaceFiles;

  constructor(project: ProjectStore, files: WorkspaceFiles) {
    super(workspaceInfoServiceId);
    this.#project = project;
    this.#files = files;
  }

  async getWorkspaceInfo(): Promise<WorkspaceInfo> {
    const packageManifestPath = workspacePath("package.zv.yaml");
    // The name is empty while no project is loaded or it has none. The stat is read without a
    // known etag, so it is the content with its etag, or undefined if there is no manifest.
    return {
      name: this.#project.project$.peek()?.name ?? "",
      workspaceDir: workspacePath(),
      packageManifestPath,
      packageManifestFileStat: await readWithEtag(this.#files, packageManifestPath, undefined),
    };
  }

  async resolveResource(resourcePath: string, manifestPath: string): Promise<string> {
    const path = posixPath.join(posixPath.dirname(manifestPath), resourcePath);
    // For "../../icon.png" named in tasks/pour/task.zv.yaml, the joined path is icon.png in the
    // workspace's folder, and the answer is "icon.png".
    return posixPath.relative(workspacePath(), path);
  }

  resolveResources(places: readonly ResourcePlace[]): Promise<readonly ResourcePlace[]> {
    // The answers keep the order of the places, and a single failure rejects the whole call.
    return Promise.all(
      places.map(async ({ resourcePath, manifestPath }) => ({
        resourcePath: await this.resolveResource(resourcePath, manifestPath),
        manifestPath,
      })),
    );
  }

  /**
   * The default applies only when entry is left out or undefined: "python" then gives __init__.py.
   * An empty entry doesn't fall back to it and ends in undefined.
   */
  async getTaskEntryPath(
    manifestPath: string,
    executorName: string,
    entry = defaultEntries.get(executorName),
  ): Promise<string | undefined> {
    if (!entry) return undefined;
    const path = posixPath.resolve(posixPath.dirname(manifestPath), entry);
    // An empty script counts as existing, since only undefined means that there is no file.
    return this.#project.read(path) === undefined ? undefined : path;
  }
}
