import type { NodeProps } from "@xyflow/react";
import { memo } from "react";
import { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { CanvasNode } from "../canvas-elements";
import { useDesigner } from "../designer-context";
import { BlockNode } from "./block-node";
import { CommentNode } from "./comment-node";
import { EndNode } from "./end-node";
import { FlowNode } from "./flow-node";

/** Anything that stands on the canvas. */
export function CanvasNodeView({ data }: NodeProps<CanvasNode>) {
  return <StoreView store={data.store} />;
}

/** The canvas tells a node where it is with every frame of a drag, which changes nothing inside. */
const StoreView = memo(function StoreView({ store }: CanvasNode["data"]) {
  const { flow, self } = useDesigner();
  if (store instanceof CommentNodeStore) return <CommentNode comment={store} />;
  if (store instanceof NodeStore) return <FlowNode node={store} />;
  if (store === self && flow.manifestType === "subflow") return <BlockNode node={store} block={flow} />;
  return <EndNode node={store} />;
});
