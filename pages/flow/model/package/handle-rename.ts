import { batch } from "#/base/cell";
import { mapPreserving } from "#/base/preserving";
import type { SlotProvider } from "../handle-link";
import { slotflowNameOf } from "../identifiers";
import { type LinkPlace, type LinkSource, renameSources, renameTargets } from "../links";
import type { FlowLikeManifest } from "../manifest/manifest";
import type { BlockMeta } from "./node-meta";
import type { PackageMeta } from "./package-meta";
import type { SlotflowMeta } from "./slotflow-meta";

/**
 * Follows a handle that got another name, in every flow, subflow and slotflow of the package. Only references that mean
 * this handle of this block change: others may bear the same name.
 */
export function renameHandleLinks(
  packageMeta: PackageMeta,
  block: BlockMeta | SlotflowMeta,
  side: "input" | "output",
  name: string,
  newName: string,
): void {
  batch(() => {
    for (const use of usesOf(packageMeta, block)) {
      const { manifest, nodeIds, isInside } = use;
      renameSources(manifest, comesFrom(use, side, name), newName);
      const isMeant = ({ nodeId, slotNodeId }: LinkPlace) =>
        side === "input"
          ? slotNodeId === undefined && nodeIds.has(nodeId ?? "")
          : isInside && nodeId === undefined;
      renameTargets(manifest, isMeant, name, newName);
    }
    if (side === "input" && !("blockType" in block)) renameAddedInput(packageMeta, block, name, newName);
    if (side === "input" && "blockType" in block && block.blockType === "condition") {
      const { cases } = block.manifest.$$;
      cases.set(
        cases.peek()?.map((item) => ({
          ...item,
          expressions: item.expressions?.map((expression) =>
            expression.input_handle === name ? { ...expression, input_handle: newName } : expression,
          ),
        })),
      );
    }
  });
}

/**
 * Takes away the links from a handle that is gone: what waits for it would never run, and a new handle of the same name
 * would find them. What nodes have set for an input stays.
 */
export function removeHandleLinks(
  packageMeta: PackageMeta,
  block: BlockMeta | SlotflowMeta,
  side: "input" | "output",
  name: string,
): void {
  batch(() => {
    for (const use of usesOf(packageMeta, block)) {
      renameSources(use.manifest, comesFrom(use, side, name), undefined);
    }
  });
}

/** An input that is added to a slotflow stands at its node, and at the duplicates of that, which it fills too. */
function renameAddedInput(
  packageMeta: PackageMeta,
  slotflow: SlotflowMeta,
  name: string,
  newName: string,
): void {
  const renamed = <Entry extends { readonly handle: string }>(entries: readonly Entry[] | undefined) =>
    mapPreserving(entries, (entry) => (entry.handle === name ? { ...entry, handle: newName } : entry));
  const isMeant = (slot: SlotProvider) =>
    slotflowNameOf(slot.slotflow) === slotflow.manifestName &&
    slot.inputs_def?.some(({ handle }) => handle === name);
  for (const flow of packageMeta.flowLikes()) {
    for (const { manifest } of flow.nodes.$.peek().values()) {
      if (manifest.nodeType !== "task" && manifest.nodeType !== "subflow") continue;
      const { slots } = manifest.$$;
      slots.set(
        mapPreserving(slots.peek(), (slot) =>
          isMeant(slot)
            ? { ...slot, inputs_def: renamed(slot.inputs_def), inputs_from: renamed(slot.inputs_from) }
            : slot,
        ),
      );
    }
  }
}

/** A flow in which links name the handles of a block: those of its nodes there, or its own ends. */
interface Use {
  readonly manifest: FlowLikeManifest;
  readonly nodeIds: ReadonlySet<string>;
  readonly isInside: boolean;
}

function usesOf(packageMeta: PackageMeta, block: BlockMeta | SlotflowMeta): readonly Use[] {
  return packageMeta.flowLikes().flatMap((flow) => {
    const nodes = [...flow.nodes.$.peek().values()].filter((node) => node.$.blockMeta.peek() === block);
    const isInside = flow === block || (flow.manifestType === "slotflow" && fills(flow, block));
    if (nodes.length === 0 && !isInside) return [];
    return { manifest: flow.manifest, nodeIds: new Set(nodes.map(({ nodeId }) => nodeId)), isInside };
  });
}

/** Whether a link takes from the handle. */
const comesFrom =
  ({ nodeIds, isInside }: Use, side: "input" | "output", name: string) =>
  (source: LinkSource): boolean =>
    "node_id" in source
      ? side === "output" && nodeIds.has(source.node_id) && source.output_handle === name
      : side === "input" && isInside && source.input_handle === name;

/** The handles of a slot are the ends of the slotflows that fill it. */
function fills(slotflow: SlotflowMeta, block: object): boolean {
  return slotflow.$.use.peek()?.slotNode.$.blockMeta.peek() === block;
}
