/*
 * Shows one task block as the single node of a React Flow canvas on which it can't be dragged,
 * connected or deleted. The viewport and the node's size live in the designer's stores: React Flow
 * reports them, the handlers store them, and useValue brings them back as props. The controls and
 * tools stand beside the canvas but inside ReactFlowProvider, which is what lets them reach its
 * state.
 */
import "@xyflow/react/dist/base.css";
import { type Node, type NodeProps, ReactFlow, ReactFlowProvider } from "@xyflow/react";
import clsx from "clsx";
import { useMemo } from "react";
import type { TaskBlockDesigner } from "#/pages/designer/blocks/task-block-designer";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerRoot } from "#/pages/designer/kit/designer-root";
import { useValue } from "#/pages/kit/use-value";
import { CanvasTools } from "./controls/canvas-tools";
import { ZoomControls } from "./controls/zoom-controls";
import { DesignerContext } from "./designer-context";
import { gestures, interactiveMode$ } from "./interactive-mode";
import { BlockNode } from "./nodes/block-node";
import { NodeSurroundings } from "./nodes/node-surroundings";
import { ZoomFrame } from "./nodes/zoom-frame";
import { fitBlockLook, zoomLimits } from "./view-limits";
import styles from "./designer-canvas.module.css";

type BlockElement = Node<{ readonly designer: TaskBlockDesigner }>;

/**
 * Kept outside the component, as React Flow warns about a new object of node types with each
 * drawing.
 */
const nodeTypes = { block: BlockElementView };
/**
 * Serves as the node's position, where the zoom plays no part, and as the viewport until one has
 * been stored.
 */
const origin = { x: 0, y: 0, zoom: 1 };

/** A task block by itself, with all that its author says of it. */
export function TaskBlockCanvas({ designer }: { readonly designer: TaskBlockDesigner }) {
  const { node, view } = designer;
  // While this is undefined, the canvas is asked to fit the block. Once a viewport has been
  // stored, that one is used and fitView is off.
  const viewport = useValue(view.viewport$);
  const mode = useValue(interactiveMode$);
  // The nodes are controlled, so a reported size has to come back to React Flow in `measured`.
  // Without it the node would stay hidden.
  const measured = useValue(node.measured$);
  // Panning sets the viewport with every move. Thanks to the memo, React Flow still gets the same
  // node until the designer or the size changes.
  const elements = useMemo<BlockElement[]>(
    () => [
      {
        id: node.canvasId,
        type: "block",
        // The canvas would take the press that opens a list, or chooses text, for a wish to move it.
        className: "nopan",
        position: origin,
        data: { designer },
        measured,
      },
    ],
    [designer, node, measured],
  );
  return (
    <DesignerContext value={designer}>
      <DesignerRoot className={styles.root}>
        <ReactFlowProvider>
          <NodeSurroundings designer={designer}>
            <ZoomFrame isBlock>
              <ReactFlow<BlockElement>
                tabIndex={-1}
                className={clsx(designerClasses.canvas, mode)}
                nodes={elements}
                nodeTypes={nodeTypes}
                onNodesChange={(changes) => {
                  // Only sizes are taken over. Changes of position or selection are dropped, so
                  // the block stays at the origin.
                  for (const change of changes.toArray())
                    if (change.type === "dimensions" && change.dimensions)
                      node.measured$.set(change.dimensions);
                }}
                nodesDraggable={false}
                nodesConnectable={false}
                deleteKeyCode={null}
                disableKeyboardA11y
                viewport={viewport ?? origin}
                onViewportChange={(next) => view.viewport$.set(next)}
                fitView={!viewport}
                fitViewOptions={{ ...fitBlockLook, duration: 0 }}
                {...zoomLimits}
                zoomOnDoubleClick={false}
                zoomActivationKeyCode={null}
                {...gestures[mode]}
                proOptions={{ hideAttribution: true }}
              />
            </ZoomFrame>
            <ZoomControls fit={() => fitBlockLook} />
            <CanvasTools />
          </NodeSurroundings>
        </ReactFlowProvider>
      </DesignerRoot>
    </DesignerContext>
  );
}

function BlockElementView({ data: { designer } }: NodeProps<BlockElement>) {
  return <BlockNode node={designer.node} block={designer.block} />;
}
