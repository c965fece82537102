import type { ChatPartOf } from "#/contracts/chat-data/part";
import type { DeliveredImages } from "../data/messages/connector-images";
import type { ImageResultsNode, RenderNode } from "./render-tree";
import { factsOf } from "./tool-call-facts";

/** Shows the images of neighbouring calls of one action together, and those of one task once. */
export function mergeImageResults(nodes: readonly RenderNode[]): readonly RenderNode[] {
  const results = nodes.map(imageResultOf);
  if (!results.some(Boolean)) return nodes;
  // The call that made the images shows them. One that has waited for them shows only those that no other call has.
  const shownTasks = new Set(results.map((result) => (result?.renderAsGallery ? undefined : result?.taskId)));
  const merged: RenderNode[] = [];
  let gallery: ImageResultsNode | undefined;
  let mergeKey: string | undefined;
  for (const [position, node] of nodes.entries()) {
    const result = results[position];
    const isJoined = result?.mergeKey !== undefined && result.mergeKey === mergeKey;
    mergeKey = result?.mergeKey;
    if (!result) {
      merged.push(node);
      continue;
    }
    if (result.renderAsGallery && result.taskId !== undefined) {
      if (shownTasks.has(result.taskId)) continue;
      shownTasks.add(result.taskId);
    }
    const { call, imagePreviews } = result;
    if (isJoined && gallery) {
      const { index, parts, images } = gallery;
      gallery = {
        kind: "image-results",
        index,
        parts: [...parts, call],
        images: [...images, ...imagePreviews],
      };
      merged[merged.length - 1] = gallery;
    } else {
      gallery = { kind: "image-results", index: node.index, parts: [call], images: imagePreviews };
      merged.push(result.renderAsGallery ? gallery : node);
    }
  }
  return merged;
}

function imageResultOf(
  node: RenderNode,
): (DeliveredImages & { readonly call: ChatPartOf<"tool-call"> }) | undefined {
  const call = node.kind === "part" && node.part.kind === "tool-call" ? node.part : undefined;
  const images = call && factsOf(call).images;
  return images && { ...images, call };
}
