import type { GeneratedImage } from "../../data/conversations/messages/generated-images";
import type { ImageCall } from "../../data/conversations/messages/image-call";
import type { RenderNode } from "../render-tree";
import { factsOf } from "../tool-calls/tool-call-facts";

/** Shows the images of neighbouring calls of one action together, and those of one task once. */
export function mergeImageResults(nodes: readonly RenderNode[]): readonly RenderNode[] {
  const results = nodes.map(imageResultOf);
  if (!results.some(Boolean)) return nodes;
  // The call that made the images shows them. One that has waited for them shows only those that no other call has.
  const shownTasks = new Set(results.map((result) => (result?.kind === "wait" ? undefined : result?.taskId)));
  const merged: RenderNode[] = [];
  /** The action of the node that was added last. */
  let actionId: string | undefined;
  let images: readonly GeneratedImage[] = [];
  for (const [position, node] of nodes.entries()) {
    const result = results[position];
    const hasWaited = result?.kind === "wait";
    const action = hasWaited ? undefined : result?.actionId;
    const isContinued = action !== undefined && action === actionId;
    actionId = action;
    if (hasWaited && result.taskId !== undefined) {
      if (shownTasks.has(result.taskId)) continue;
      shownTasks.add(result.taskId);
    }
    images = [...(isContinued ? images : []), ...(result?.images ?? [])];
    const { index } = isContinued ? merged.pop()! : node;
    merged.push(isContinued || hasWaited ? { kind: "image-results", index, images } : node);
  }
  return merged;
}

function imageResultOf(node: RenderNode): ImageCall | undefined {
  if (node.kind !== "part" || node.part.kind !== "tool-call") return undefined;
  const { image } = factsOf(node.part);
  return image && image.images.length > 0 ? image : undefined;
}
