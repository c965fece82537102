/*
 * Wires the parts of an open project to the workspace services and puts these behind a connection
 * whose two ends live in the same page. The caller gets the client's end, already started, and the
 * bag it passed in decides how long both ends live.
 */
import type { DisposableBag } from "#/base/lifetime";
import type { ConnectionClient } from "#/channel/connection-client";
import { createInPageConnection } from "#/channel/memory-transport";
import type { PackageEditor } from "../files/package-editor";
import type { WorkspaceFiles } from "../files/workspace-files";
import type { WorkspaceStorageService } from "../files/workspace-storage";
import type { ProjectStore } from "../project/project-store";
import { WebConnectorService } from "./connector-service";
import { WebDesignerService } from "./designer-service";
import { WebFileService } from "./file-service";
import { WebManifestService } from "./manifest-file-service";
import { WebPackageManagerService } from "./package-manager-service";
import { WebWorkspaceStorageService } from "./storage-service";
import { WebPackageTemplateService } from "./template-service";
import { WebWorkspaceInfoService } from "./workspace-info-service";

/**
 * All four must belong to the same project: several services share the files, so what one writes
 * is what another reads.
 */
interface WorkspaceParts {
  readonly project: ProjectStore;
  readonly files: WorkspaceFiles;
  readonly storage: WorkspaceStorageService;
  readonly editor: PackageEditor;
}

/** Offers the open project to whoever speaks with it through the services of a workspace. */
export function connectWorkspace(
  { project, files, storage, editor }: WorkspaceParts,
  bag: DisposableBag,
): ConnectionClient {
  const { server, client } = createInPageConnection();
  // The bag owns both ends, so the caller needn't dispose of the client itself.
  bag.add(server);
  bag.add(client);
  server.registerServices([
    new WebFileService(files),
    new WebManifestService(files),
    new WebWorkspaceStorageService(storage),
    new WebPackageTemplateService(editor, files),
    new WebPackageManagerService(),
    new WebConnectorService(),
    new WebWorkspaceInfoService(project, files),
    new WebDesignerService(files),
  ]);
  // Started only after all services are registered, so no request can come in for one that isn't
  // there yet.
  server.start();
  client.start();
  return client;
}
