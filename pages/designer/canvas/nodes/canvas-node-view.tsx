/*
 * Draws the store behind a canvas node in a plain form: a comment as its bare text, anything else
 * as a card with a head and sections. The store of the node says which sections there are, and
 * SectionViewsContext supplies the component for each type, so both together decide what appears.
 */
import clsx from "clsx";
import type { NodeProps } from "@xyflow/react";
import { memo, useContext, useEffect } from "react";
import { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { useValue } from "#/pages/kit/use-value";
import type { CanvasNode } from "../canvas-elements";
import { SectionViewsContext } from "../sections/section-view";
import styles from "./canvas-node-view.module.css";

/** Anything on the canvas. */
export const CanvasNodeView = memo(function CanvasNodeView({ data }: NodeProps<CanvasNode>) {
  const { store } = data;
  return store instanceof CommentNodeStore ? <Comment comment={store} /> : <CardNode node={store} />;
});

function Comment({ comment }: { readonly comment: CommentNodeStore }) {
  return <div className={designerClasses.nodeDragHandle}>{useValue(comment.$.content)}</div>;
}

function CardNode({ node }: { readonly node: CanvasNodeStore }) {
  // Whatever openCards returns becomes the cleanup of the effect, which React runs when the card
  // goes or gets another node.
  useEffect(() => node.openCards(), [node]);
  const sections = useValue(node.sections$);
  const views = useContext(SectionViewsContext);
  // The fallback of 450 is the same that probableSize assumes for nodes not drawn yet, so the two
  // should change together.
  return (
    <div className={styles.node} style={{ width: useValue(node.ui.contentWidth$) ?? 450 }}>
      <header className={clsx(designerClasses.nodeDragHandle, styles.head)}>
        {node instanceof NodeStore ? <Title node={node} /> : node.nodeId}
      </header>
      {sections.map((section) => {
        const View = views[section.type];
        // A type without a view is left out. Keys join type and id, so sections of the same type
        // need different ids, and only one of them may lack an id.
        return View && <View key={section.type + (section.id ?? "")} node={node} section={section} />;
      })}
    </div>
  );
}

/**
 * An empty title falls back to the id of the node, just as a missing one does.
 */
function Title({ node }: { readonly node: NodeStore }) {
  const { icon, title } = node.meta.$;
  return (
    <>
      <DesignerIcon src={useValue(icon)} /> {useValue(title) || node.nodeId}
    </>
  );
}
