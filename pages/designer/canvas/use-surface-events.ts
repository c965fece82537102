/*
 * Turns what React Flow and the browser report into edits of the designer's store. The handlers
 * are made together in one memo and share its closure, where the start of a selection frame is
 * kept; the current snap is in a cell outside it. Node changes pass through snapChanges before
 * they are applied. A wire let go over the canvas may become a new handle or else lead to adding a
 * node, and menus and adding are left to the caller through onMenu and onAdd.
 */
import {
  type Connection,
  type FinalConnectionState,
  type NodeChangeset,
  type OnConnectStartParams,
  type ReactFlowProps,
  useReactFlow,
} from "@xyflow/react";
import { type DragEvent, type MouseEvent as ReactMouseEvent, type RefObject, useMemo, useState } from "react";
import { cell, type Readable } from "#/base/cell";
import { isOwnDrag } from "#/pages/client/own-drag";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import type { CanvasConnection } from "#/pages/designer/core/canvas-connection";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { connectDrawn } from "#/pages/designer/core/edits/connect";
import { dropHandle } from "#/pages/designer/core/edits/drop-handle";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { isKeyboardFree } from "#/pages/kit/keyboard-holder";
import { useAction } from "#/pages/kit/use-action";
import { applyEdgeChanges, applyNodeChanges } from "./apply-changes";
import { askBeforeDeleting } from "./ask-before-deleting";
import type { CanvasEdge, CanvasElements, CanvasNode } from "./canvas-elements";
import { getDragData } from "./drag-data";
import { canvasIdOf } from "./element-ids";
import { selectFramed } from "./large-flow/select-framed";
import { layerWhilePanning } from "./layer-while-panning";
import type { MenuTarget } from "./menus/canvas-menus";
import type { Snap } from "./snapping/snap";
import { snapChanges } from "./snapping/snapped-changes";
import { canConnect } from "./wires/can-connect";
import { type LooseWire, looseWire } from "./wires/loose-wire";
import { newHandlePlace } from "./wires/new-handle-place";

/** A place in the window where people add a node, perhaps at the end of a wire. */
export interface Adding {
  /**
   * In pixels of the window, as pointer events give them, not in canvas units.
   */
  readonly at: XYPosition;
  readonly wire?: LooseWire;
}

interface SurfaceEventsOptions {
  readonly designer: DesignerStore;
  /** Whether things can be dropped here. */
  readonly editable: boolean;
  readonly elements: CanvasElements;
  readonly canvas: RefObject<HTMLDivElement | null>;
  readonly onMenu: (target: MenuTarget | undefined) => void;
  readonly onAdd: (adding: Adding) => void;
}

interface SurfaceEvents {
  /** They stay the same functions: with new ones, the canvas would draw every node anew. */
  readonly events: Pick<
    ReactFlowProps<CanvasNode, CanvasEdge>,
    Extract<keyof ReactFlowProps, `on${string}` | "isValidConnection">
  >;
  /** Where a dragged node has found the edge of another. */
  readonly snap$: Readable<Snap | undefined>;
}

/** What the pointer does with nodes, links and wires. */
export function useSurfaceEvents(options: SurfaceEventsOptions): SurfaceEvents {
  const { designer, editable, elements, canvas, onMenu, onAdd } = options;
  // A cell rather than state: it is set with every change of nodes, and only those who subscribe
  // to it draw again.
  const [snap$] = useState(() => cell<Snap | undefined>(undefined));
  const words = useDesignerTexts();
  const { run } = useAction();
  const { getNodes, screenToFlowPosition } = useReactFlow<CanvasNode>();

  const events = useMemo(() => {
    // Set by onSelectionStart and read by onSelectionEnd. Nothing draws it, so a plain variable
    // will do.
    let frameStart: XYPosition | undefined;
    const placeOf = ({ clientX, clientY }: ReactMouseEvent) =>
      screenToFlowPosition({ x: clientX, y: clientY });

    function changeNodes(changeset: NodeChangeset<CanvasNode>): void {
      // Peeking gets the nodes as they are at this event, so the handler needn't be made anew when
      // they change.
      const nodes = elements.nodes$.peek();
      // The last snap has to be read before the next line replaces it. A node dragged to 107 and
      // drawn at 100 is put at 100 when the pointer lets go; without the last snap it would jump
      // to the pointer's 107.
      const { changes, snap } = snapChanges(changeset.toArray(), nodes, snap$.peek());
      snap$.set(snap);
      applyNodeChanges(designer, nodes, changes);
    }

    /** The canvas hears the Delete key wherever it is pressed: in a dialog over it, too, and for a file there. */
    function hasKeys(): boolean {
      const root = canvas.current!.closest(`.${designerClasses.root}`)!;
      return isKeyboardFree() || root.contains(document.activeElement);
    }

    function readConnection(drawn: Connection | CanvasEdge): CanvasConnection {
      const { source, target } = drawn;
      const ends = { source: canvasIdOf(designer, source), target: canvasIdOf(designer, target) };
      // The ends come after the spread so that they replace the drawn ones. The handles stay as
      // they were.
      return { ...(drawn as CanvasConnection), ...ends };
    }

    /** Handles that may be the other end stand out, which no view needs to know. */
    function startConnection(_event: unknown, { handleType }: OnConnectStartParams): void {
      // Written straight to the element, past React, so endConnection has to take it off by hand.
      canvas.current!.setAttribute("data-wire-from", handleType ?? "");
    }

    function endConnection(event: MouseEvent | TouchEvent, state: FinalConnectionState): void {
      // Comes before all the early returns, or handles would go on standing out after a wire that
      // led nowhere.
      canvas.current!.removeAttribute("data-wire-from");
      if (!("clientX" in event)) return;
      const at = { x: event.clientX, y: event.clientY };
      // Outside the window this is null, which `contains` answers with false, so a wire dropped
      // there counts as let go elsewhere.
      const below = document.elementFromPoint(at.x, at.y);
      // Whoever lets it go elsewhere doesn't want it any more.
      if (!canvas.current!.contains(below)) return;
      // The loose wire gets its place in canvas units, while newHandlePlace and onAdd below work
      // with the window's pixels.
      const wire = looseWire(designer, state, screenToFlowPosition(at));
      if (!wire) return;
      // A place for a new handle goes first; the caller is asked to add a node only when there is
      // none.
      const place = newHandlePlace(designer, wire, below, at.y);
      if (place) dropHandle(designer, place.from, place.to);
      else onAdd({ at, wire });
    }

    function drop(event: DragEvent): void {
      const item = getDragData(event.dataTransfer);
      // Leaving before preventDefault lets the browser deal with drags that aren't for the canvas.
      if (!item || !editable) return;
      event.preventDefault();
      // A drag that is turned down here has already been kept from the browser, but adds no node.
      if (!isOwnDrag(event.dataTransfer)) return;
      canvas.current!.focus();
      // The pointer rests on the new node's head.
      const { x, y } = screenToFlowPosition({ x: event.clientX, y: event.clientY });
      // These offsets are in canvas units: dropped at 300, 200, the node begins at 200, 190.
      void run(() => addNode(designer, item, { x: x - 100, y: y - 10 }));
    }

    /** The head of a node has a menu of its own; the rest of it has that of all selected nodes. */
    function openNodeMenu({ data: { store } }: CanvasNode): void {
      // A store in neither map counts as an end and gets no menu.
      const isEnd = !designer.nodes.peek(store.nodeId) && !designer.comments.peek(store.nodeId);
      // A node outside the selection becomes the whole selection first, so the menu is about the
      // node that was clicked. One that is already selected leaves the others selected with it.
      if (!isEnd && !store.selected$.peek()) designer.select([store]);
      onMenu(isEnd ? undefined : { kind: "selection" });
    }

    return {
      onNodesChange: changeNodes,
      onEdgesChange: (changes) => applyEdgeChanges(designer, changes.toArray()),
      onBeforeDelete: async ({ nodes }) => {
        // Answering false makes React Flow drop the deletion.
        if (!hasKeys()) return false;
        // The question is about stores that are both selected in the designer and among the nodes
        // React Flow wants to remove.
        const leaving = new Set<unknown>(nodes.map(({ data }) => data.store));
        return askBeforeDeleting(
          words,
          designer.selected$.peek().filter((store) => leaving.has(store)),
        );
      },
      isValidConnection: (connection) => canConnect(designer, readConnection(connection)),
      onConnect: (connection: Connection) => connectDrawn(designer, readConnection(connection)),
      onConnectStart: startConnection,
      onConnectEnd: endConnection,
      onSelectionStart: (event) => void (frameStart = placeOf(event)),
      // Both corners are places on the canvas, so the first still holds if the view has moved
      // since.
      onSelectionEnd: (event) => selectFramed(getNodes(), frameStart!, placeOf(event)),
      onPaneContextMenu: () => onMenu({ kind: "pane" }),
      onSelectionContextMenu: () => onMenu({ kind: "selection" }),
      onEdgeContextMenu: (_event, { data }) => onMenu({ kind: "edge", edge: data!.store }),
      onNodeContextMenu: (_event, node) => openNodeMenu(node),
      // Browsers allow a drop only where dragover was prevented; without this, onDrop wouldn't be
      // called.
      onDragOver: (event) => editable && event.preventDefault(),
      onDrop: drop,
      // Surface peeks at this when it mounts, so the canvas opens where people left it.
      onViewportChange: (next) => designer.view.viewport$.set(next),
      ...layerWhilePanning(canvas),
    } satisfies SurfaceEvents["events"];
  }, [
    canvas,
    designer,
    editable,
    elements,
    getNodes,
    onAdd,
    onMenu,
    run,
    screenToFlowPosition,
    snap$,
    words,
  ]);

  return { events, snap$ };
}
