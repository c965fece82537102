import { batch, derive, type Readable, untracked } from "#/base/cell";
import { sameItems } from "#/base/equality";
import type { InputHandleDef, OutputHandleDef } from "../handle-definition";
import { findHandle, handleNamesOf, includesName } from "../handle-defs";
import type { HandleOutputFrom } from "../handle-link";
import { type LinkSource, removeLinksFrom, rewriteNodeId } from "../links";
import type { FlowLikeManifest, ManifestOf, NodeData } from "../manifest/manifest";
import { NodeIds } from "../node-ids";
import { LinkIndex } from "./link-index";
import { ManifestMeta } from "./manifest-meta";
import { liveLinks } from "./node-meta";
import type { PackageMeta } from "./package-meta";

/** What a flow takes and gives itself. */
export interface FlowEnds {
  readonly inputHandleDefs: Readable<readonly InputHandleDef[] | undefined>;
  readonly outputHandleDefs: Readable<readonly OutputHandleDef[] | undefined>;
}

/** Whatever holds linked nodes: a flow, a subflow or a slotflow. */
export abstract class FlowLikeMeta<Type extends "flow" | "subflow" | "slotflow"> extends ManifestMeta<Type> {
  /** Numbers new nodes. */
  readonly nodeIds = new NodeIds((id) => this.manifest.nodes.peek(id) !== undefined);

  abstract readonly $: FlowEnds;

  /** The links to the flow's outputs that lead somewhere just now. */
  readonly handleOutputsFrom: Readable<readonly HandleOutputFrom[] | undefined> = derive(() => {
    const manifest = this.manifest as FlowLikeManifest;
    if (manifest.type === "flow") return undefined;
    return liveLinks(this, manifest.$.outputs_from.value, handleNamesOf(this.$.outputHandleDefs.value));
  });

  /** The flow's inputs that feed something inside. */
  readonly connectedInputHandles: Readable<readonly string[]> = derive(() => {
    const handles = handleNamesOf(this.$.inputHandleDefs.value);
    return handles.filter((input_handle) => this.#links.isLinked({ input_handle }));
  }, sameItems);

  #linkIndex: LinkIndex | undefined;

  constructor(packageMeta: PackageMeta, manifest: ManifestOf<Type>) {
    super(packageMeta, manifest);
    this.bag.add(this.nodes.subscribe(({ went }) => this.nodeIds.retire(went)));
  }

  /** An output counts as there while nobody can tell, because its block is missing. */
  hasSource(source: LinkSource): boolean {
    if ("input_handle" in source) {
      return findHandle(this.$.inputHandleDefs.value, source.input_handle) !== undefined;
    }
    const node = this.nodes.get(source.node_id);
    if (!node) return false;
    return !node.$.blockMeta.value || includesName(node.$.allOutputHandleNames.value, source.output_handle);
  }

  isOutputLinked(nodeId: string, handle: string): boolean {
    return this.#links.isLinked({ node_id: nodeId, output_handle: handle });
  }

  /** Adds nodes, or replaces those whose ids are in use. */
  upsertNodes(nodes: readonly NodeData[]): void {
    this.manifest.upsertNodes(nodes);
  }

  /** Removes nodes with the links from them, and tells the package what nobody uses any more. */
  removeNodes(ids: readonly string[]): void {
    const nodes = ids.flatMap((id) => this.nodes.peek(id) ?? []);
    if (nodes.length === 0 || !this.manifest.writable) return;
    const manifest = this.manifest as FlowLikeManifest;
    const leaving = new Set(ids);
    batch(() => {
      manifest.removeNodes(ids);
      removeLinksFrom(manifest, leaving); // of those that stay
      this.#rewriteForwardPreviews((id) => (leaving.has(id) ? [] : [id]));
    });
    this.packageMeta.releaseNodes(nodes);
  }

  /** Gives a node another id, which all references follow. Answers false when the id is empty or in use. */
  renameNode(id: string, newId: string): boolean {
    const manifest = this.manifest as FlowLikeManifest;
    if (!newId || !manifest.writable || !manifest.nodes.peek(id) || manifest.nodes.peek(newId)) return false;
    const isSlot = manifest.nodes.peek(id)!.nodeType === "slot";
    manifest.renameNode(id, newId);
    rewriteNodeId(manifest, id, newId);
    this.#rewriteForwardPreviews((own) => [own === id ? newId : own]);
    if (isSlot) this.packageMeta.renameSlotNode(this, id, newId);
    return true;
  }

  override dispose(): void {
    this.#linkIndex?.dispose();
    super.dispose();
  }

  /** Made when somebody first asks, since it follows the links of all nodes. */
  get #links(): LinkIndex {
    return (this.#linkIndex ??= untracked(() => new LinkIndex(this.nodeMetas, this.handleOutputsFrom)));
  }

  #rewriteForwardPreviews(rewrite: (nodeId: string) => readonly string[]): void {
    const manifest = this.manifest as FlowLikeManifest;
    if (manifest.type !== "subflow") return;
    const { forward_previews } = manifest.$$;
    forward_previews.set(forward_previews.peek()?.flatMap(rewrite));
  }
}
