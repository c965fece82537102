import {
  Background,
  type Connection,
  type FinalConnectionState,
  type NodeChangeset,
  type OnConnectStartParams,
  ReactFlow,
  SelectionMode,
  useReactFlow,
  type Viewport,
} from "@xyflow/react";
import clsx from "clsx";
import { type DragEvent, useMemo, useRef, useState } from "react";
import { cell } from "#/base/cell";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import type { CanvasConnection } from "#/pages/designer/core/canvas-connection";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { connectDrawn } from "#/pages/designer/core/edits/connect";
import { dropHandle } from "#/pages/designer/core/edits/drop-handle";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useAction } from "#/pages/kit/use-action";
import { useValue } from "#/pages/kit/use-value";
import { applyEdgeChanges, applyNodeChanges } from "./apply-changes";
import { askBeforeDeleting } from "./ask-before-deleting";
import { type CanvasEdge, CanvasElements, type CanvasNode } from "./canvas-elements";
import { getDragData } from "./drag-data";
import { FlowEdge } from "./edges/flow-edge";
import { interactiveMode$ } from "./interactive-mode";
import { AddNodeMenu } from "./menus/add-node-menu";
import { CanvasContextMenu, type MenuTarget } from "./menus/canvas-menus";
import { CanvasNodeView } from "./nodes/canvas-nodes";
import { SnapLines } from "./snapping/snap-lines";
import { snapChanges } from "./snapping/snapped-changes";
import type { Snap } from "./snapping/snap";
import styles from "./surface.module.css";
import { useCanvasKeys } from "./use-canvas-keys";
import { useWantedNodes } from "./use-wanted-nodes";
import { canConnect } from "./wires/can-connect";
import { type LooseWire, looseWire } from "./wires/loose-wire";
import { NewHandleMark } from "./wires/new-handle-mark";
import { newHandlePlace } from "./wires/new-handle-place";
import { WireLine } from "./wires/wire-line";
import { fitBlockLook, fitLook, zoomLimits } from "./view-limits";

const nodeTypes = {
  manifest_node: CanvasNodeView,
  input_node: CanvasNodeView,
  output_node: CanvasNodeView,
  comment_node: CanvasNodeView,
};
const edgeTypes = { default: FlowEdge };
const origin: Viewport = { x: 0, y: 0, zoom: 1 };

/** What a drag and the wheel do. */
const gestures = {
  mouse: { panOnDrag: true, panOnScroll: false, selectionOnDrag: false, selectionKeyCode: "Shift" },
  touchpad: { panOnDrag: [1], panOnScroll: true, selectionOnDrag: true, selectionKeyCode: null },
};

interface SurfaceProps {
  readonly designer: DesignerStore;
  /** Nodes come, go and are connected here. A block by itself only has its settings. */
  readonly canArrange: boolean;
}

/** Nodes and links, and what the pointer does with them. */
export function Surface({ designer, canArrange }: SurfaceProps) {
  const { view } = designer;
  const editable = designer.editable && canArrange;
  const elements = useMemo(() => new CanvasElements(designer), [designer]);
  const nodes = useValue(elements.nodes$);
  const edges = useValue(elements.edges$);
  const viewport = useValue(view.viewport$);
  const mode = useValue(interactiveMode$);
  const [snap$] = useState(() => cell<Snap | undefined>(undefined));
  const [menuTarget, setMenuTarget] = useState<MenuTarget>();
  const [adding, setAdding] = useState<{ readonly at: XYPosition; readonly wire?: LooseWire }>();
  const words = useDesignerTexts();
  const { run } = useAction();
  const { screenToFlowPosition } = useReactFlow();
  const canvas = useRef<HTMLDivElement>(null);
  useCanvasKeys(canvas);
  useWantedNodes(designer);

  function changeNodes(changeset: NodeChangeset<CanvasNode>): void {
    const { changes, snap } = snapChanges(changeset.toArray(), nodes, snap$.peek());
    snap$.set(snap);
    applyNodeChanges(designer, nodes, changes);
  }

  function startConnection(_event: unknown, { handleType }: OnConnectStartParams): void {
    // Handles that may be its other end stand out, which no view needs to know.
    canvas.current!.dataset.wireFrom = handleType ?? "";
  }

  function endConnection(event: MouseEvent | TouchEvent, state: FinalConnectionState): void {
    delete canvas.current!.dataset.wireFrom;
    if (!("clientX" in event)) return;
    const at = { x: event.clientX, y: event.clientY };
    const wire = looseWire(state, screenToFlowPosition(at));
    if (!wire) return;
    const place = newHandlePlace(wire, document.elementFromPoint(at.x, at.y), at.y);
    if (place) dropHandle(designer, place.from, place.to);
    else setAdding({ at, wire });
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

  /** The head of a node has a menu of its own; the rest of it has that of all selected nodes. */
  function openNodeMenu({ data: { store } }: CanvasNode): void {
    const isEnd = !designer.nodes.peek(store.nodeId) && !designer.comments.peek(store.nodeId);
    if (!isEnd && !store.selected$.peek()) designer.select([store]);
    setMenuTarget(isEnd ? undefined : { kind: "selection" });
  }

  return (
    <>
      <CanvasContextMenu target={canArrange ? menuTarget : undefined} onAdd={(at) => setAdding({ at })}>
        <ReactFlow<CanvasNode, CanvasEdge>
          ref={canvas}
          tabIndex={-1}
          className={clsx(designerClasses.canvas, styles.canvas, mode)}
          aria-readonly={!editable}
          nodes={nodes}
          edges={edges}
          nodeTypes={nodeTypes}
          edgeTypes={edgeTypes}
          onNodesChange={changeNodes}
          onEdgesChange={(changes) => applyEdgeChanges(designer, changes.toArray())}
          onBeforeDelete={({ nodes: leaving }) =>
            askBeforeDeleting(
              words,
              leaving.flatMap(
                ({ data }) => designer.selected$.peek().find((store) => store === data.store) ?? [],
              ),
            )
          }
          isValidConnection={(connection) => canConnect(designer, connection as CanvasConnection)}
          onConnect={(connection: Connection) => connectDrawn(designer, connection as CanvasConnection)}
          onConnectStart={startConnection}
          onConnectEnd={endConnection}
          connectionLineComponent={WireLine}
          onPaneContextMenu={() => setMenuTarget({ kind: "pane" })}
          onSelectionContextMenu={() => setMenuTarget({ kind: "selection" })}
          onEdgeContextMenu={(_event, { data }) => setMenuTarget({ kind: "edge", edge: data!.store })}
          onNodeContextMenu={(_event, node) => openNodeMenu(node)}
          onDragOver={editable ? (event) => event.preventDefault() : undefined}
          onDrop={editable ? drop : undefined}
          nodesConnectable={editable}
          deleteKeyCode={editable ? ["Backspace", "Delete"] : null}
          viewport={viewport ?? origin}
          onViewportChange={(next) => view.viewport$.set(next)}
          fitView={!viewport || !designer.editable}
          fitViewOptions={{ ...(canArrange ? fitLook : fitBlockLook), duration: 0 }}
          selectionMode={SelectionMode.Partial}
          {...zoomLimits}
          zoomOnDoubleClick={false}
          zoomActivationKeyCode={null}
          connectOnClick={false}
          proOptions={{ hideAttribution: true }}
          {...gestures[mode]}
        >
          {canArrange && <Background gap={13} color="var(--fill-7)" />}
          <SnapLines snap$={snap$} />
          <NewHandleMark />
        </ReactFlow>
      </CanvasContextMenu>
      {adding && <AddNodeMenu {...adding} onClose={() => setAdding(undefined)} />}
    </>
  );
}
