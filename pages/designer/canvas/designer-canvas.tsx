import "@xyflow/react/dist/base.css";
import {
  type Connection,
  Handle,
  Position,
  ReactFlow,
  ReactFlowProvider,
  type Viewport,
} from "@xyflow/react";
import { type ReactNode, useMemo } from "react";
import type { CanvasConnection } from "#/pages/designer/core/canvas-connection";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { connectDrawn } from "#/pages/designer/core/edits/connect";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerRoot } from "#/pages/designer/kit/designer-root";
import { DrawHandleContext } from "#/pages/designer/kit/handle-dot";
import { useValue } from "#/pages/kit/use-value";
import { applyEdgeChanges, applyNodeChanges } from "./apply-changes";
import { CanvasElements } from "./canvas-elements";
import { DesignerContext } from "./designer-context";
import styles from "./designer-canvas.module.css";
import { EdgeGradients } from "./edges/edge-gradients";
import { FlowEdge } from "./edges/flow-edge";
import { CanvasNodeView } from "./nodes/canvas-nodes";

const nodeTypes = {
  manifest_node: CanvasNodeView,
  input_node: CanvasNodeView,
  output_node: CanvasNodeView,
  comment_node: CanvasNodeView,
};
const edgeTypes = { default: FlowEdge };
const fitOptions = { padding: 0.15, maxZoom: 1, duration: 0 };
const origin: Viewport = { x: 0, y: 0, zoom: 1 };

interface DesignerCanvasProps {
  readonly designer: DesignerStore;
  readonly children?: ReactNode;
}

/** The surface on which a flow is drawn and edited. */
export function DesignerCanvas({ designer, children }: DesignerCanvasProps) {
  const elements = useMemo(() => new CanvasElements(designer), [designer]);
  const nodes = useValue(elements.nodes$);
  const edges = useValue(elements.edges$);
  const viewport = useValue(designer.view.viewport$);
  return (
    <DesignerContext value={designer}>
      <DrawHandleContext value={drawHandle}>
        <DesignerRoot className={styles.root}>
          <ReactFlowProvider>
            <EdgeGradients />
            <ReactFlow
              className={designerClasses.canvas}
              nodes={nodes}
              edges={edges}
              nodeTypes={nodeTypes}
              edgeTypes={edgeTypes}
              onNodesChange={(changes) => applyNodeChanges(designer, nodes, changes.toArray())}
              onEdgesChange={(changes) => applyEdgeChanges(designer, changes.toArray())}
              onConnect={(connection: Connection) => connectDrawn(designer, connection as CanvasConnection)}
              nodesConnectable={designer.editable}
              deleteKeyCode={designer.editable ? ["Backspace", "Delete"] : null}
              viewport={viewport ?? origin}
              onViewportChange={(next) => designer.view.viewport$.set(next)}
              fitView={!viewport}
              fitViewOptions={fitOptions}
              minZoom={0.1}
              maxZoom={3}
              zoomOnDoubleClick={false}
              connectOnClick={false}
              proOptions={{ hideAttribution: true }}
            />
            {children}
          </ReactFlowProvider>
        </DesignerRoot>
      </DrawHandleContext>
    </DesignerContext>
  );
}

/** The dot of a handle, from which the canvas begins connections. */
function drawHandle(handle: {
  readonly id: string;
  readonly type: "target" | "source";
  readonly position: "left" | "right";
  readonly className: string;
}): ReactNode {
  const { position, ...rest } = handle;
  return <Handle {...rest} position={position === "left" ? Position.Left : Position.Right} />;
}
