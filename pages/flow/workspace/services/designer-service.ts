/*
 * Serves the layout files of designers out of the shared workspace files. A caller first asks with
 * a manifest's path, gets the layout's path along with its text, and writes back to that path
 * later. Reading and writing agree that an empty text and an absent file mean the same.
 */
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceEvents, ServiceId } from "#/channel/service-id";
import { layoutPathOf } from "../../model/identifiers";
import type { WorkspaceFiles } from "../files/workspace-files";

export const designerServiceId: ServiceId<DesignerFileService> = "zv/service-designer";

interface DesignerEvents {
  pathWidgetWatcherResult: { readonly id: string; readonly results: unknown };
}

/** The file beside a manifest that keeps how its designer looks. */
interface LayoutFile {
  readonly path: string;
  /** Null when there is none yet. */
  readonly source: string | null;
}

interface DesignerFileService {
  readonly serverEvents: ServiceEvents<DesignerEvents>;
  locateAndReadUIFile(manifestPath: string): Promise<LayoutFile>;
  /** An empty text removes the file. */
  writeUIFile(path: string, text: string): Promise<void>;
  compareJSONSchema(source: unknown, target: unknown): Promise<{ readonly isSubset: boolean }>;
  validatePathWidget(value: unknown): Promise<boolean>;
}

export class WebDesignerService extends ConnectionService<DesignerEvents> implements DesignerFileService {
  readonly #files: WorkspaceFiles;

  constructor(files: WorkspaceFiles) {
    super(designerServiceId);
    this.#files = files;
  }

  async locateAndReadUIFile(manifestPath: string): Promise<LayoutFile> {
    const path = layoutPathOf(manifestPath);
    // With `||` an empty text becomes null just as a missing file does; `??` would let "" through.
    // For flows/main/flow.zv.yaml the path is flows/main/.flow.ui.zv.json, while a path like
    // /a.yaml is refused and rejects the call.
    return { path, source: this.#files.read(path) || null };
  }

  async writeUIFile(path: string, text: string): Promise<void> {
    if (text) this.#files.write(path, text);
    else this.#files.remove(path);
  }

  async compareJSONSchema(): Promise<{ readonly isSubset: boolean }> {
    return { isSubset: true };
  }

  async validatePathWidget(): Promise<boolean> {
    return true;
  }
}
