import type { DeliveredImages } from "../data/conversations/messages/connector-images";
import type { GeneratedImage } from "../data/conversations/messages/generated-images";
import type { RenderNode } from "./render-tree";
import { factsOf } from "./tool-call-facts";

/** Shows the images of neighbouring calls of one action together, and those of one task once. */
export function mergeImageResults(nodes: readonly RenderNode[]): readonly RenderNode[] {
  const results = nodes.map(imageResultOf);
  if (!results.some(Boolean)) return nodes;
  // The call that made the images shows them. One that has waited for them shows only those that no other call has.
  const shownTasks = new Set(results.map((result) => (result?.renderAsGallery ? undefined : result?.taskId)));
  const merged: RenderNode[] = [];
  // Of the node that was added last.
  let mergeKey: string | undefined;
  let images: readonly GeneratedImage[] = [];
  for (const [position, node] of nodes.entries()) {
    const result = results[position];
    const isContinued = result?.mergeKey !== undefined && result.mergeKey === mergeKey;
    mergeKey = result?.mergeKey;
    if (result?.renderAsGallery && result.taskId !== undefined) {
      if (shownTasks.has(result.taskId)) continue;
      shownTasks.add(result.taskId);
    }
    images = [...(isContinued ? images : []), ...(result?.imagePreviews ?? [])];
    const { index } = isContinued ? merged.pop()! : node;
    merged.push(isContinued || result?.renderAsGallery ? { kind: "image-results", index, images } : node);
  }
  return merged;
}

function imageResultOf(node: RenderNode): DeliveredImages | undefined {
  return node.kind === "part" && node.part.kind === "tool-call" ? factsOf(node.part).images : undefined;
}
