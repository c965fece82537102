import type { NodeProps } from "@xyflow/react";
import clsx from "clsx";
import { memo } from "react";
import { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import type { CanvasNode } from "../canvas-elements";
import { CommentNode } from "./comment-node";
import { NodeFrame } from "./node-frame";
import frameStyles from "./node-frame.module.css";
import { NodeHead } from "./node-head";
import headStyles from "./node-head.module.css";
import { NodeProblem } from "./node-problem";
import { NodeStatus } from "./node-status";

/** Anything that stands on the canvas. */
export const CanvasNodeView = memo(function CanvasNodeView({ data }: NodeProps<CanvasNode>) {
  const { store } = data;
  if (store instanceof CommentNodeStore) return <CommentNode comment={store} />;
  return store instanceof NodeStore ? <FlowNode node={store} /> : <EndNode node={store} />;
});

function FlowNode({ node }: { readonly node: NodeStore }) {
  const isSkipped = useValue(node.meta.manifest.$.ignore);
  return (
    <>
      <NodeStatus node={node} />
      <NodeFrame
        node={node}
        className={clsx(isSkipped && frameStyles.skipped)}
        head={<NodeHead node={node} />}
      >
        <NodeProblem node={node} />
      </NodeFrame>
    </>
  );
}

/** What the flow itself takes or gives, or the block that it is. */
function EndNode({ node }: { readonly node: CanvasNodeStore }) {
  const t = useDesignerTexts();
  const titles = { input: t("inputHandleEditor.title"), output: t("outputHandleEditor.title") } as const;
  const title = titles[node.nodeId as keyof typeof titles] ?? node.nodeId;
  return (
    <NodeFrame
      node={node}
      head={
        <header className={clsx(designerClasses.nodeDragHandle, headStyles.head)}>
          <i className="i-carbon:port-input" aria-hidden />
          {title}
        </header>
      }
    />
  );
}
