/*
 * Draws a designer's nodes and links with React Flow and puts menus, keys and snap lines around
 * them. Pointer events go through useSurfaceEvents into the designer's store, and the snap found
 * on the way comes back as a cell for SnapLines. Elements fetches the drawn nodes and edges by
 * itself, so a drag draws it again but not the menus. The events, the keys and ThingAtHand share
 * the canvas ref, which Elements hands to React Flow's root element.
 */
import { ReactFlow, type ReactFlowProps, SelectionMode } from "@xyflow/react";
import clsx from "clsx";
import { type RefObject, useMemo, useRef, useState } from "react";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useValue } from "#/pages/kit/use-value";
import { type CanvasEdge, CanvasElements, type CanvasNode } from "./canvas-elements";
import { Dots } from "./dots/dots";
import { FlowEdge } from "./edges/flow-edge";
import { gestures, interactiveMode$ } from "./interactive-mode";
import { FarShapes } from "./large-flow/far-shapes";
import { useDrawnElements } from "./large-flow/use-drawn-elements";
import { AddNodeMenu } from "./menus/add-node-menu";
import { CanvasContextMenu, type MenuTarget } from "./menus/canvas-menus";
import { CanvasNodeView } from "./nodes/canvas-nodes";
import { ZoomFrame } from "./nodes/zoom-frame";
import { SnapLines } from "./snapping/snap-lines";
import { ThingAtHand } from "./thing-at-hand";
import { useCanvasKeys } from "./use-canvas-keys";
import { useHeardWords } from "./use-heard-words";
import { useStillPlace } from "./use-still-place";
import { type Adding, useSurfaceEvents } from "./use-surface-events";
import { useWantedNodes } from "./use-wanted-nodes";
import { fitBlockLook, fitLook, zoomLimits } from "./view-limits";
import { NewHandleMark } from "./wires/new-handle-mark";
import { WireLine } from "./wires/wire-line";
import styles from "./surface.module.css";

// What the canvas gets must stay the same from one drawing to the next, or it draws every node anew.

const nodeTypes = {
  manifest_node: CanvasNodeView,
  input_node: CanvasNodeView,
  output_node: CanvasNodeView,
  comment_node: CanvasNodeView,
};
/**
 * React Flow takes the type "default" for an edge that names none, so FlowEdge replaces its
 * built-in one.
 */
const edgeTypes = { default: FlowEdge };
/**
 * A list means that either key will do, not both together.
 */
const deleteKeys = ["Backspace", "Delete"];
/**
 * Without a duration the first fit is there at once instead of gliding into place.
 */
const fitAll = { ...fitLook, duration: 0 };
const fitBlock = { ...fitBlockLook, duration: 0 };
const hidden = { hideAttribution: true };

interface SurfaceProps {
  readonly designer: DesignerStore;
  /** Nodes come, go and are connected here. A block by itself only has its settings. */
  readonly canArrange: boolean;
}

/** Nodes and links, and what people do with them. */
export function Surface({ designer, canArrange }: SurfaceProps) {
  // A block by itself can't be rearranged even when its designer is editable, so wires, drops and
  // the delete keys ask for both.
  const editable = designer.editable && canArrange;
  // The events look nodes up in the same object that Elements draws from, so there is one for each
  // designer.
  const elements = useMemo(() => new CanvasElements(designer), [designer]);
  const mode = useValue(interactiveMode$);
  // Peeked once, because defaultViewport counts only when the canvas mounts, while
  // onViewportChange writes to this cell with every move. Subscribing would draw the whole surface
  // again as people pan. Without a stored viewport, or when the designer isn't editable, fitView
  // decides what is seen first.
  const [firstLook] = useState(() => designer.view.viewport$.peek());
  const [menuTarget, setMenuTarget] = useState<MenuTarget>();
  const [adding, setAdding] = useState<Adding>();
  const canvas = useRef<HTMLDivElement>(null);
  // State setters stay the same functions, so they can be passed as they are. An inline arrow for
  // onMenu or onAdd would make all events anew with every drawing.
  const { events, snap$ } = useSurfaceEvents({
    designer,
    editable,
    elements,
    canvas,
    onMenu: setMenuTarget,
    onAdd: setAdding,
  });
  const heardWords = useHeardWords();
  useCanvasKeys(canvas, canArrange);
  useWantedNodes(designer);
  useStillPlace(designer);

  function endAdding(): void {
    setAdding(undefined);
    // The tabIndex of -1 lets the canvas take the focus from code, though Tab passes it by. Its
    // keys then work again once the menu has closed.
    canvas.current!.focus();
  }

  return (
    <>
      <CanvasContextMenu target={canArrange ? menuTarget : undefined} onAdd={(at) => setAdding({ at })}>
        <ZoomFrame isBlock={!canArrange}>
          <Elements
            ref={canvas}
            tabIndex={-1}
            className={clsx(designerClasses.canvas, styles.canvas, mode)}
            ariaLabelConfig={heardWords}
            designer={designer}
            elements={elements}
            nodeTypes={nodeTypes}
            edgeTypes={edgeTypes}
            {...events}
            connectionLineComponent={WireLine}
            nodesConnectable={editable}
            deleteKeyCode={editable ? deleteKeys : null}
            {...(firstLook && { defaultViewport: firstLook })}
            fitView={!firstLook || !designer.editable}
            fitViewOptions={canArrange ? fitAll : fitBlock}
            selectionMode={SelectionMode.Partial}
            {...zoomLimits}
            zoomOnDoubleClick={false}
            zoomActivationKeyCode={null}
            connectOnClick={false}
            proOptions={hidden}
            {...gestures[mode]}
          >
            {canArrange && <Dots />}
            <SnapLines snap$={snap$} />
            <NewHandleMark />
          </Elements>
        </ZoomFrame>
      </CanvasContextMenu>
      <ThingAtHand canvas={canvas} />
      {adding && <AddNodeMenu {...adding} onClose={endAdding} />}
    </>
  );
}

/**
 * Everything beyond these three and the children goes on to React Flow as it is.
 */
interface ElementsProps extends ReactFlowProps<CanvasNode, CanvasEdge> {
  readonly ref: RefObject<HTMLDivElement | null>;
  readonly designer: DesignerStore;
  readonly elements: CanvasElements;
}

/** A node that is dragged changes with every frame, and the menus around needn't know. */
function Elements({ designer, elements, children, ref, ...flow }: ElementsProps) {
  // While the hook gives `far`, React Flow leaves out elements beyond the view, and FarShapes is
  // drawn among its children.
  const { nodes, edges, far } = useDrawnElements(designer, elements, ref);
  return (
    <ReactFlow {...flow} ref={ref} nodes={nodes} edges={edges} onlyRenderVisibleElements={far !== undefined}>
      {children}
      {far && <FarShapes {...far} ends={nodes} />}
    </ReactFlow>
  );
}
