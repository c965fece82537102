import { Graph, layout } from "@dagrejs/dagre";
import { batch } from "#/base/cell";
import { flowEnds } from "../designer-services";
import type { DesignerStore } from "../designer-store";
import { edgeEndIds } from "../graph/canvas-edge";

/** Unconnected nodes stand in rows of this many. */
const rowLength = 10;

/** Puts all nodes in order, from left to right along their links. Comments stay. */
export function relayout(designer: DesignerStore): void {
  const [input, output] = flowEnds.map((end) => designer.ends.get(end));
  const stores = [input, ...designer.nodes.$.peek().values(), output].filter((store) => store !== undefined);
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
  layout(graph);
  batch(() => {
    for (const { canvasId, ui } of stores) {
      const { x, y, width, height } = graph.node(canvasId);
      ui.position$.set({ x: x - width / 2, y: y - height / 2 });
    }
  });
}
