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
export const CanvasNodeView = memo(function CanvasNodeView({ data }: NodeProps<CanvasNode>) {
  const { store } = data;
  const { flow, self } = useDesigner();
  if (store instanceof CommentNodeStore) return <CommentNode comment={store} />;
  if (store instanceof NodeStore) return <FlowNode node={store} />;
  if (store === self && flow.manifestType === "subflow") return <BlockNode node={store} block={flow} />;
  return <EndNode node={store} />;
});
