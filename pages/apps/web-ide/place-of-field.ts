import { fromCanvasNodeId, getCanvasNodeKind } from "#/pages/designer/core/canvas-ids";
import { layoutPathOf } from "#/pages/flow/model/identifiers";
import type { GaveWay } from "#/pages/flow/workspace/project/join/join-files";

/** Where a field on the canvas stands, as far as its page tells: in a node, in a comment, or in the flow itself. */
export function placeOfField(field: Element, manifestPath: string): Pick<GaveWay, "path" | "place"> {
  const canvasId = field.closest("[data-id]")?.getAttribute("data-id") ?? "";
  const [kind, id] = [getCanvasNodeKind(canvasId), fromCanvasNodeId(canvasId)];
  if (kind === "comment_node") return { path: layoutPathOf(manifestPath), place: ["commentNodes", id] };
  return { path: manifestPath, place: kind === "manifest_node" ? ["nodes", id] : [] };
}
