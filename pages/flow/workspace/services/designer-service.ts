import { posixPath } from "#/base/posix-path";
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceEvents, ServiceId } from "#/channel/service-id";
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

/** Where the layout of a manifest's designer is kept. */
export function layoutPathOf(manifestPath: string): string {
  const ending = ".zv.yaml";
  if (!manifestPath.endsWith(ending)) throw new Error(`Invalid manifest path ${manifestPath}`);
  const name = posixPath.basename(manifestPath, ending);
  return posixPath.join(posixPath.dirname(manifestPath), `.${name}.ui.zv.json`);
}
