import { Graph, layout } from "@dagrejs/dagre";
import { batch } from "#/base/cell";
import { flowEnds } from "../designer-services";
import type { DesignerStore } from "../designer-store";
import type { XYPosition } from "../geometry";
import { edgeEndIds } from "../graph/canvas-edge";
import type { CanvasNodeStore } from "../graph/canvas-node-store";
import { placeInColumns, ranksOf } from "./place-in-columns";

/** The places of nodes and ends by their ids on the canvas. */
type Order = ReadonlyMap<string, XYPosition>;

/** Unconnected nodes stand in rows of this many. */
const rowLength = 10;

/** The best order takes longer for each step that a link spans: for so many about a fifth of a second. */
const mostSteps = 1000;

/** How flows were put in order last. */
const latestOrders = new WeakMap<DesignerStore, Order>();

/** Puts all nodes in order, from left to right along their links. Comments stay. */
export function relayout(designer: DesignerStore): void {
  const order = orderOf(designer);
  batch(() => {
    for (const { canvasId, ui } of placedIn(designer)) ui.position$.set(order.get(canvasId)!);
  });
  latestOrders.set(designer, order);
}

/** Nobody has moved or added a node since all of them were put in order. */
export function isInOrder(designer: DesignerStore): boolean {
  const order = latestOrders.get(designer) ?? orderOf(designer);
  return placedIn(designer).every(({ canvasId, ui }) => {
    const [place, now] = [order.get(canvasId), ui.position$.peek()];
    return place && now && Math.hypot(place.x - now.x, place.y - now.y) < 1;
  });
}

/** From left to right, as far as that is known. */
function placedIn({ nodes, ends }: DesignerStore): readonly CanvasNodeStore[] {
  const [input, output] = flowEnds.map((end) => ends.get(end));
  return [input, ...nodes.$.peek().values(), output].filter((store) => store !== undefined);
}

function orderOf(designer: DesignerStore): Order {
  const stores = placedIn(designer);
  const graph = new Graph().setGraph({ rankdir: "LR" }).setDefaultEdgeLabel(() => ({}));
  for (const { canvasId, measured$ } of stores) {
    const { width = 0, height = 0 } = measured$.peek() ?? {};
    graph.setNode(canvasId, { width, height });
  }
  const connected = new Set<string>();
  for (const { connection } of designer.edges.$.peek().values()) {
    const { source, target } = edgeEndIds(connection);
    graph.setEdge(source, target);
    connected.add(source).add(target);
  }
  const alone = stores.map(({ canvasId }) => canvasId).filter((id) => !connected.has(id));
  alone.forEach((id, index) => {
    if (index % rowLength > 0) graph.setEdge(alone[index - 1]!, id);
  });
  const ranks = ranksOf(
    graph.nodes(),
    graph.edges().map(({ v, w }) => ({ source: v, target: w })),
  );
  const lengths = graph.edges().map(({ v, w }) => Math.abs(ranks.get(w)! - ranks.get(v)!));
  if (lengths.reduce((sum, length) => sum + length, stores.length) > mostSteps) {
    return placeInColumns(new Map(stores.map(({ canvasId }) => [canvasId, graph.node(canvasId)])), ranks);
  }
  layout(graph);
  return new Map(
    stores.map(({ canvasId }) => {
      const { x, y, width, height } = graph.node(canvasId);
      return [canvasId, { x: x - width / 2, y: y - height / 2 }];
    }),
  );
}
