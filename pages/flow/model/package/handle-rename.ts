import { batch } from "#/base/cell";
import { dropMarker, mapPreserving } from "#/base/preserving";
import { type LinkSource, renameTargets, rewriteSources } from "../links";
import type { FlowLikeManifest } from "../manifest/manifest";
import type { BlockMeta } from "./node-meta";
import type { PackageMeta } from "./package-meta";
import type { FlowLike } from "./shared-block";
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
    for (const flow of packageMeta.flowLikes()) {
      const manifest: FlowLikeManifest = flow.manifest;
      const users = new Set(nodesWith(flow, block));
      const isInside = flow === block || (flow.manifestType === "slotflow" && fills(flow, block));
      if (users.size === 0 && !isInside) continue;
      if (side === "input") {
        renameTargets(
          manifest,
          ({ nodeId, slotNodeId }) => slotNodeId === undefined && users.has(nodeId ?? ""),
          name,
          newName,
        );
        if (isInside) rewriteSources(manifest, (source) => renamedInput(source, name, newName));
      } else {
        rewriteSources(manifest, (source) =>
          "node_id" in source && users.has(source.node_id) && source.output_handle === name
            ? { ...source, output_handle: newName }
            : source,
        );
        if (isInside) renameTargets(manifest, ({ nodeId }) => nodeId === undefined, name, newName);
      }
    }
    if (side === "input" && !("blockType" in block)) renameAddedInput(block, name, newName);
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
    for (const flow of packageMeta.flowLikes()) {
      const users = new Set(side === "output" ? nodesWith(flow, block) : []);
      const isInside = flow === block || (flow.manifestType === "slotflow" && fills(flow, block));
      if (users.size === 0 && !isInside) continue;
      rewriteSources(flow.manifest, (source) => {
        const isGone =
          "node_id" in source
            ? users.has(source.node_id) && source.output_handle === name
            : side === "input" && isInside && source.input_handle === name;
        return isGone ? dropMarker : source;
      });
    }
  });
}

/** What feeds an input that a node has added to its slotflow stands at that node. */
function renameAddedInput(slotflow: SlotflowMeta, name: string, newName: string): void {
  const { additionalInputsFrom } = slotflow.$$;
  additionalInputsFrom.set(
    mapPreserving(additionalInputsFrom.peek(), (link) =>
      link.handle === name ? { ...link, handle: newName } : link,
    ),
  );
}

function nodesWith(flow: FlowLike, block: object): readonly string[] {
  const nodes = [...flow.nodes.$.peek().values()];
  return nodes.filter((node) => node.$.blockMeta.peek() === block).map(({ nodeId }) => nodeId);
}

/** The handles of a slot are the ends of the slotflows that fill it. */
function fills(slotflow: SlotflowMeta, block: object): boolean {
  return slotflow.$.use.peek()?.slotNode.$.blockMeta.peek() === block;
}

function renamedInput(source: LinkSource, name: string, newName: string): LinkSource {
  return "input_handle" in source && source.input_handle === name ? { input_handle: newName } : source;
}
