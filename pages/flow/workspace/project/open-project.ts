import type { Readable } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import type { ConnectionClient } from "#/channel/connection-client";
import { PACKAGE_STORE_PATHS, workspacePath } from "#/pages/client/workspace-paths";
import { SELF_PACKAGE_NAME } from "../../model/identifiers";
import { PackageMeta } from "../../model/package/package-meta";
import { parseAhead } from "../../model/yaml/parse-ahead";
import { ConnectorStore } from "../connector-store";
import { PackageEditor } from "../files/package-editor";
import { WorkspaceFiles } from "../files/workspace-files";
import { WorkspaceStorageService } from "../files/workspace-storage";
import { WorkspaceWatcher } from "../files/workspace-watcher";
import { ManifestService } from "../manifest-service";
import { registryPackageInfoCache } from "../registry/package-info-cache";
import { RegistryPackages } from "../registry/registry-packages";
import { connectWorkspace } from "../services/workspace-connection";
import { WorkspaceService } from "../workspace-service";
import type { ProjectStore } from "./project-store";
import type { ProjectsService } from "./projects-service";

/** What designers work with while a project is open. */
export interface OpenProject {
  /** The files with their way to the cloud: `saves` takes what is to be saved and tells whether all is safe. */
  readonly project: ProjectStore;
  readonly files: WorkspaceFiles;
  readonly workspace: WorkspaceService;
  readonly editor: PackageEditor;
  readonly storage: WorkspaceStorageService;
  readonly connectors: ConnectorStore;
  /** The names of packages that are on their way: their blocks aren't missing. */
  readonly fetchingPackages$: Readable<readonly string[]>;
  /** The same through services, for those who can't hold objects; they start when somebody first asks. */
  readonly connect: () => ConnectionClient;
}

interface OpenProjectOptions {
  readonly projects: ProjectsService;
  readonly projectId: string;
  readonly language$: Readable<string>;
  /** Emptying it closes the project, also while it is still being opened. */
  readonly bag: DisposableBag;
  readonly registry?: Pick<typeof registryPackageInfoCache, "getPackageInfo">;
}

/** Opens a project with all that its packages offer. When a step fails, nothing stays open. */
export async function openProject(options: OpenProjectOptions): Promise<OpenProject> {
  const { projects, projectId, language$, registry } = options;
  const bag = options.bag.add(new DisposableBag());
  try {
    const project = await projects.openFiles(projectId, bag);
    if (bag.disposed) throw new Error(`${projectId} was closed while it was being opened`);
    const packages = bag.add(new RegistryPackages(language$, { registry }));
    const files = new WorkspaceFiles(project, packages.files);
    const installed = new ManifestService({ files, language$, directories: PACKAGE_STORE_PATHS });
    const path = workspacePath("package.zv.yaml");
    await parseAhead(files.read(path) ?? "");
    const packageMeta = new PackageMeta(
      { path, text: files.read(path) ?? "", packageName: SELF_PACKAGE_NAME },
      { files, language$, packagesById: installed.packagesById },
    );
    const workspace = bag.add(new WorkspaceService(packageMeta, installed));
    bag.add(new WorkspaceWatcher(packageMeta, project));
    await packageMeta.refreshContent();

    // Packages arrive when they do: nobody has to wait for the registry.
    packages.follow(packageMeta.manifest.$.dependencies, () => installed.refreshStore("registry"));

    const editor = bag.add(new PackageEditor(workspace, files));
    const storage = bag.add(new WorkspaceStorageService(project));
    const connectors = bag.add(new ConnectorStore());
    let connection: ConnectionClient | undefined;
    const connect = () => (connection ??= connectWorkspace({ project, files, storage, editor }, bag));
    const fetchingPackages$ = packages.fetching$;
    return { project, files, workspace, editor, storage, connectors, fetchingPackages$, connect };
  } catch (error) {
    bag.dispose();
    throw error;
  }
}
