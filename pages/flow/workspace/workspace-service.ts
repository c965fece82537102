import { derive, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { parseManifestPath } from "../model/identifiers";
import { PackageMeta } from "../model/package/package-meta";
import type { BlockInfo, FlowLike, SharedBlockMeta } from "../model/package/shared-block";
import { addBlockNode, nodeBlockOf } from "./block-node";
import { type InputWidgetPackage, readInputWidgets } from "./input-widgets";
import type { ManifestService } from "./manifest-service";
import { addDependency, availablePackages$ } from "./package-dependencies";

/** The open package among those that it may use: what the designers work with. Owns both. */
export class WorkspaceService implements Disposable {
  readonly packageMeta: PackageMeta;
  readonly installed: ManifestService;
  readonly $: {
    readonly availablePackages: Readable<ReadonlyMap<string, PackageMeta>>;
    readonly inputWidgets: Readable<readonly InputWidgetPackage[]>;
  };

  constructor(packageMeta: PackageMeta, installed: ManifestService) {
    this.packageMeta = packageMeta;
    this.installed = installed;
    const availablePackages = availablePackages$(packageMeta, installed);
    this.$ = {
      availablePackages,
      inputWidgets: derive(() => readInputWidgets(packageMeta, availablePackages.value)),
    };
  }

  /** What lies at a path, here or in an installed package. Reads cells. */
  findManifest(path: string): FlowLike | SharedBlockMeta | undefined {
    const place = parseManifestPath(path);
    const owner =
      place?.packageDir === this.packageMeta.packageDir
        ? this.packageMeta
        : this.installed.packagesById.get(place?.packageFolder ?? "");
    return place && owner?.storeOf(place.type).getByPath(path);
  }

  /** Adds a node that runs a block of this package or an installed one. */
  addBlockNode(flow: FlowLike, block: SharedBlockMeta): string {
    const { packageName, $ } = block.packageMeta;
    const id = addBlockNode(flow, nodeBlockOf(block));
    addDependency(this.packageMeta, this.installed, packageName, $.version.peek());
    return id;
  }

  /** The same for a block that is only known from the registry: it comes with the dependency. */
  addRegistryBlockNode(flow: FlowLike, block: BlockInfo): string {
    const id = addBlockNode(flow, block);
    addDependency(this.packageMeta, this.installed, block.packageName, block.packageVersion);
    return id;
  }

  /** Lists a block that the user has just made before all others. */
  presentBlockFirst(blockName: string): void {
    const { ui } = this.packageMeta.manifest.$$;
    const blocks = ui.peek()?.blocks ?? [];
    if (!blocks.includes(blockName)) ui.set({ ...ui.peek(), blocks: [blockName, ...blocks] });
  }

  /** A block is gone, or has another name. */
  forgetBlock(blockName: string): void {
    const { ui } = this.packageMeta.manifest.$$;
    const blocks = ui.peek()?.blocks?.filter((name) => name !== blockName);
    if (blocks) ui.set(blocks.length > 0 ? { ...ui.peek(), blocks } : undefined);
  }

  dispose(): void {
    this.packageMeta.dispose();
    this.installed.dispose();
  }
}
