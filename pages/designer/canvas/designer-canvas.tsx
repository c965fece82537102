import "@xyflow/react/dist/base.css";
import {
  type Connection,
  type FinalConnectionState,
  Handle,
  Position,
  ReactFlow,
  ReactFlowProvider,
  SelectionMode,
  useReactFlow,
  type Viewport,
} from "@xyflow/react";
import clsx from "clsx";
import { type DragEvent, type ReactNode, useMemo, useRef, useState } from "react";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import type { CanvasConnection } from "#/pages/designer/core/canvas-connection";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { connectDrawn } from "#/pages/designer/core/edits/connect";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerRoot } from "#/pages/designer/kit/designer-root";
import { DrawHandleContext } from "#/pages/designer/kit/handle-dot";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useAction } from "#/pages/kit/use-action";
import { useValue } from "#/pages/kit/use-value";
import { applyEdgeChanges, applyNodeChanges } from "./apply-changes";
import { askBeforeDeleting } from "./ask-before-deleting";
import { type CanvasEdge, CanvasElements, type CanvasNode } from "./canvas-elements";
import { CanvasControls, CanvasTools } from "./controls/canvas-controls";
import { DesignerContext } from "./designer-context";
import styles from "./designer-canvas.module.css";
import { getDragData } from "./drag-data";
import { EdgeGradients } from "./edges/edge-gradients";
import { FlowEdge } from "./edges/flow-edge";
import { interactiveMode$ } from "./interactive-mode";
import { looseWire } from "./loose-wire";
import { AddNodeMenu, type LooseWire } from "./menus/add-node-menu";
import { CanvasContextMenu, type MenuTarget } from "./menus/canvas-menus";
import { CanvasNodeView } from "./nodes/canvas-nodes";
import { NodeSurroundings } from "./nodes/node-surroundings";
import { useCanvasKeys } from "./use-canvas-keys";

const nodeTypes = {
  manifest_node: CanvasNodeView,
  input_node: CanvasNodeView,
  output_node: CanvasNodeView,
  comment_node: CanvasNodeView,
};
const edgeTypes = { default: FlowEdge };
const fitOptions = { padding: 0.15, maxZoom: 1, duration: 0 };
const origin: Viewport = { x: 0, y: 0, zoom: 1 };

/** What a drag and the wheel do. */
const gestures = {
  mouse: { panOnDrag: true, panOnScroll: false, selectionOnDrag: false, selectionKeyCode: "Shift" },
  touchpad: { panOnDrag: [1], panOnScroll: true, selectionOnDrag: true, selectionKeyCode: null },
};

interface DesignerCanvasProps {
  readonly designer: DesignerStore;
  readonly children?: ReactNode;
}

/** The surface on which a flow is drawn and edited. */
export function DesignerCanvas({ designer, children }: DesignerCanvasProps) {
  return (
    <DesignerContext value={designer}>
      <DrawHandleContext value={drawHandle}>
        <DesignerRoot className={styles.root}>
          <ReactFlowProvider>
            <EdgeGradients />
            <NodeSurroundings designer={designer}>
              <Surface designer={designer} />
            </NodeSurroundings>
            {children}
          </ReactFlowProvider>
        </DesignerRoot>
      </DrawHandleContext>
    </DesignerContext>
  );
}

function Surface({ designer }: { readonly designer: DesignerStore }) {
  const { editable, view } = designer;
  const elements = useMemo(() => new CanvasElements(designer), [designer]);
  const nodes = useValue(elements.nodes$);
  const edges = useValue(elements.edges$);
  const viewport = useValue(view.viewport$);
  const mode = useValue(interactiveMode$);
  const [menuTarget, setMenuTarget] = useState<MenuTarget>();
  const [adding, setAdding] = useState<{ readonly at: XYPosition; readonly wire?: LooseWire }>();
  const words = useDesignerTexts();
  const { run } = useAction();
  const { screenToFlowPosition } = useReactFlow();
  const canvas = useRef<HTMLDivElement>(null);
  useCanvasKeys(canvas);

  function endConnection(event: MouseEvent | TouchEvent, state: FinalConnectionState): void {
    const wire =
      "clientX" in event && looseWire(state, screenToFlowPosition({ x: event.clientX, y: event.clientY }));
    if (wire) setAdding({ at: { x: event.clientX, y: event.clientY }, wire });
  }

  function drop(event: DragEvent): void {
    const item = getDragData(event.dataTransfer);
    if (!item) return;
    event.preventDefault();
    canvas.current!.focus();
    // The pointer rests on the new node's head.
    const { x, y } = screenToFlowPosition({ x: event.clientX, y: event.clientY });
    void run(() => addNode(designer, item, { x: x - 100, y: y - 10 }));
  }

  return (
    <>
      <CanvasContextMenu target={menuTarget} onAdd={(at) => setAdding({ at })}>
        <ReactFlow<CanvasNode, CanvasEdge>
          ref={canvas}
          tabIndex={-1}
          className={clsx(designerClasses.canvas, mode)}
          aria-readonly={!editable}
          nodes={nodes}
          edges={edges}
          nodeTypes={nodeTypes}
          edgeTypes={edgeTypes}
          onNodesChange={(changes) => applyNodeChanges(designer, nodes, changes.toArray())}
          onEdgesChange={(changes) => applyEdgeChanges(designer, changes.toArray())}
          onBeforeDelete={({ nodes: leaving }) =>
            askBeforeDeleting(
              words,
              leaving.flatMap(
                ({ data }) => designer.selected$.peek().find((store) => store === data.store) ?? [],
              ),
            )
          }
          onConnect={(connection: Connection) => connectDrawn(designer, connection as CanvasConnection)}
          onConnectEnd={editable ? endConnection : undefined}
          onPaneContextMenu={() => setMenuTarget({ kind: "pane" })}
          onSelectionContextMenu={() => setMenuTarget({ kind: "selection" })}
          onEdgeContextMenu={(_event, { data }) => setMenuTarget({ kind: "edge", edge: data!.store })}
          onNodeContextMenu={() => setMenuTarget(undefined)}
          onDragOver={editable ? (event) => event.preventDefault() : undefined}
          onDrop={editable ? drop : undefined}
          nodesConnectable={editable}
          deleteKeyCode={editable ? ["Backspace", "Delete"] : null}
          viewport={viewport ?? origin}
          onViewportChange={(next) => view.viewport$.set(next)}
          fitView={!viewport}
          fitViewOptions={fitOptions}
          selectionMode={SelectionMode.Partial}
          minZoom={0.1}
          maxZoom={3}
          zoomOnDoubleClick={false}
          zoomActivationKeyCode={null}
          connectOnClick={false}
          proOptions={{ hideAttribution: true }}
          {...gestures[mode]}
        />
      </CanvasContextMenu>
      <CanvasControls />
      <CanvasTools />
      {adding && <AddNodeMenu {...adding} onClose={() => setAdding(undefined)} />}
    </>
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
