import { type RefObject, useEffect, useMemo, useState } from "react";
import { batch, derive } from "#/base/cell";
import { oncePerObject } from "#/base/once-per-object";
import type { AnyNodeStore, DesignerStore } from "#/pages/designer/core/designer-store";
import { middleOf, type XYPosition } from "#/pages/designer/core/geometry";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useValue } from "#/pages/kit/use-value";
import type { CanvasEdge, CanvasElements, CanvasNode } from "../canvas-elements";
import { scriptRoom } from "../nodes/script-height";
import { rowsOf, standInLayout } from "../nodes/stand-in-layout";
import { nextDrawn } from "./next-drawn";

/** So much of a flow is drawn at the same time. */
export const mostDrawn = { nodes: 300, edges: 500, rows: 6000 };

/** So much comes, and goes, in one go. */
const step = { nodes: 100, rows: 2000 };

/** How long the view must have stood still. */
const restMs = 80;

interface DrawnElements {
  readonly nodes: CanvasNode[];
  readonly edges: CanvasEdge[];
  /** Those that show as mere shapes. Nothing while all are drawn. */
  readonly far: { readonly nodes: readonly CanvasNode[]; readonly edges: readonly CanvasEdge[] } | undefined;
}

/** What the canvas draws: all of a flow, or of a very large one what is nearest to where people look. */
export function useDrawnElements(
  designer: DesignerStore,
  elements: CanvasElements,
  canvas: RefObject<HTMLElement | null>,
): DrawnElements {
  const [nodes, edges] = [useValue(elements.nodes$), useValue(elements.edges$)];
  const isHeavy = useValue(useMemo(() => derive(() => hasManyRows(designer)), [designer]));
  const hasMany = nodes.length > mostDrawn.nodes || edges.length > mostDrawn.edges || isHeavy;
  const [drawn, setDrawn] = useState<ReadonlySet<string>>(new Set());
  // It stays so: with one step less, hundreds would come at once.
  const [isLarge, setLarge] = useState(hasMany);
  if (hasMany && !isLarge) {
    setLarge(true);
    // When a flow has grown by one too many, nothing may go that people see or write in.
    const known = nodes.filter(({ measured }) => measured);
    setDrawn(new Set(known.length > mostDrawn.nodes ? [] : known.map(({ id }) => id)));
  }
  const focusedId = useFocusedNode(canvas, isLarge);

  useEffect(() => {
    if (!isLarge) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    const draw = () => {
      giveSizes(nodes, designer);
      const center = centerOf(designer, canvas.current!) ?? middleOf(nodes.map(({ position }) => position));
      const atHand = designer.atHand$.peek()?.elementId;
      const needed = new Set([focusedId, atHand].flatMap((id) => id ?? []));
      const stores = new Map(nodes.map(({ id, data }) => [id, data.store]));
      const rowsIn = (id: string) => {
        const store = stores.get(id);
        return store instanceof NodeStore ? standInLayout(store.meta).rows : 0;
      };
      setDrawn(nextDrawn(nodes, drawn, { most: mostDrawn, step, rowsIn, center, needed }));
    };
    const drawIn = (ms: number) => {
      clearTimeout(timer);
      timer = setTimeout(draw, ms);
    };
    drawIn(0);
    const stop = designer.view.viewport$.subscribe(() => drawIn(restMs));
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [canvas, designer, drawn, focusedId, isLarge, nodes]);

  return useMemo(() => {
    if (!isLarge) return { nodes, edges, far: undefined };
    // While all are hidden, the canvas would take them to be in view, and show none.
    const isNew = drawn.size === 0 && !designer.view.viewport$.peek();
    if (isNew) return { nodes: [], edges: [], far: undefined };
    const isBetweenDrawn = ({ source, target }: CanvasEdge) => drawn.has(source) && drawn.has(target);
    const near = new Set(edges.filter(isBetweenDrawn).slice(0, mostDrawn.edges));
    return {
      nodes: nodes.map((node) => {
        if (!drawn.has(node.id)) return hidden(node);
        // The canvas leaves out what is out of sight, but for what is dragged. Nor may a text that somebody writes go.
        return node.id === focusedId ? { ...node, dragging: true } : node;
      }),
      edges: [...near],
      far: {
        nodes: nodes.filter(({ id }) => !drawn.has(id)),
        edges: edges.filter((edge) => !near.has(edge)),
      },
    };
  }, [designer, drawn, edges, focusedId, isLarge, nodes]);
}

/** Hundreds of nodes may run a block with a hundred handles. Reads cells. */
function hasManyRows({ nodes }: DesignerStore): boolean {
  return nodes.size <= mostDrawn.nodes && rowsOf(nodes) > mostDrawn.rows;
}

/** Hidden ones are selected, moved and deleted with the others, and cost next to nothing. */
const hidden = oncePerObject((node: CanvasNode): CanvasNode => ({ ...node, hidden: true }));

/** What has never been drawn has a place in the order of a flow, too. */
function giveSizes(nodes: readonly CanvasNode[], designer: DesignerStore): void {
  batch(() => {
    for (const { data, measured } of nodes) {
      if (!measured) data.store.measured$.set(probableSize(data.store, designer));
    }
  });
}

function probableSize(store: AnyNodeStore, designer: DesignerStore) {
  const height =
    store instanceof NodeStore ? standInLayout(store.meta).height + scriptRoom(store, designer) : 200;
  return { width: store.ui.contentWidth$.peek() ?? 450, height };
}

function centerOf({ view }: DesignerStore, canvas: HTMLElement): XYPosition | undefined {
  const viewport = view.viewport$.peek();
  if (!viewport) return undefined;
  const { x, y, zoom } = viewport;
  return { x: (canvas.clientWidth / 2 - x) / zoom, y: (canvas.clientHeight / 2 - y) / zoom };
}

/** The id of the node in which somebody is at work. */
function useFocusedNode(canvas: RefObject<HTMLElement | null>, isFollowed: boolean): string | undefined {
  const [id, setId] = useState<string>();
  useEffect(() => {
    const element = canvas.current!;
    if (!isFollowed) return undefined;
    const follow = () => {
      const focused = document.activeElement;
      if (!element.contains(focused)) return;
      setId(focused!.closest<HTMLElement>(".react-flow__node")?.dataset["id"]);
    };
    follow();
    element.addEventListener("focusin", follow);
    addEventListener("blur", follow); // all that tells of work in a frame, such as that of a package
    return () => {
      element.removeEventListener("focusin", follow);
      removeEventListener("blur", follow);
    };
  }, [canvas, isFollowed]);
  return id;
}
