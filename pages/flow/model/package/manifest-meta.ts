/*
 * Binds one manifest to its package and keeps a NodeMeta for each node in it. The constructor
 * derives path, name and id once from the manifest, builds the first nodes, then subscribes so
 * that later changes to the manifest's node map are carried over. Nodes call back here, as their
 * owner, to find shared blocks and to check links.
 */
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { posixPath } from "#/base/posix-path";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { type NamedManifestType, parseManifestPath } from "../identifiers";
import type { LinkSource } from "../links";
import type { ManifestOf } from "../manifest/manifest";
import type { PackageTranslations } from "../translations/package-translations";
import { NodeMeta, type NodeOwner } from "./node-meta";
import type { PackageMeta } from "./package-meta";
import type { SharedBlockMeta } from "./shared-block";

/** A flow, a subflow, a slotflow or a task block of a package, with its nodes. Owns its manifest. */
export abstract class ManifestMeta<Type extends NamedManifestType> implements NodeOwner, Disposable {
  readonly packageMeta: PackageMeta;
  readonly manifest: ManifestOf<Type>;
  readonly manifestType: Type;
  readonly manifestPath: string;
  readonly manifestDir: string;
  /** The name of its folder. */
  readonly manifestName: string;
  /** Names it in the workspace: stored views go by it. */
  readonly wsId: string;
  readonly translations: PackageTranslations;
  /** In the order of the file. Of a task block: its slots. */
  readonly nodes: ReadableMap<string, NodeMeta>;

  protected readonly nodeMetas = new ReactiveMap<string, NodeMeta>();
  protected readonly bag = new DisposableBag();

  constructor(packageMeta: PackageMeta, manifest: ManifestOf<Type>) {
    const { path, type } = manifest;
    this.packageMeta = packageMeta;
    this.manifest = manifest;
    this.manifestType = type;
    this.manifestPath = path;
    this.manifestDir = posixPath.dirname(path);
    // When the path can't be parsed, the folder's own name serves: "a/b/x.yaml" would give "b".
    this.manifestName = parseManifestPath(path)?.name ?? posixPath.basename(this.manifestDir);
    this.wsId = `${packageMeta.packageId}/${type}/${this.manifestName}`;
    this.translations = packageMeta.translations;
    this.nodes = this.nodeMetas;
    // Must come after `translations` is set, since the constructor of NodeMeta reads it from its
    // owner.
    this.#followNodes();
    this.bag.add(manifest);
    this.bag.add(this.nodeMetas);
    this.bag.add(manifest.nodes.subscribe(() => this.#followNodes()));
  }

  findBlock(resourceName: string, blockType: "task" | "subflow"): SharedBlockMeta | undefined {
    return this.packageMeta.findBlock(resourceName, blockType);
  }

  /**
   * A node leaves a source out of its live links when this returns false.
   */
  abstract hasSource(source: LinkSource): boolean;

  abstract isOutputLinked(nodeId: string, handle: string): boolean;

  dispose(): void {
    this.bag.dispose();
  }

  #followNodes(): void {
    const metas = [...this.manifest.nodes.$.peek()].map(([id, node]) => {
      const known = this.nodeMetas.peek(id);
      // A node keeps its NodeMeta while its manifest is the same object, because others compare
      // these by identity, as `leftBehind` does. The same id with another manifest object gets a
      // new one.
      return [id, known?.manifest === node ? known : new NodeMeta(this, node)] as const;
    });
    this.nodeMetas.replace(metas);
  }
}
