import type { NodeChange } from "@xyflow/react";
import type { AnyNodeStore } from "#/pages/designer/core/designer-store";
import type { CanvasNode } from "../canvas-elements";
import { type Box, type Snap, snapTo } from "./snap";

interface SnappedChanges {
  readonly changes: readonly NodeChange<CanvasNode>[];
  /** Nothing while no single node is dragged. */
  readonly snap?: Snap;
}

/** Lets a node that is dragged alone find the edges of the others. `last` is where that has led a moment ago. */
export function snapChanges(
  changes: readonly NodeChange<CanvasNode>[],
  nodes: readonly CanvasNode[],
  last: Snap | undefined,
): SnappedChanges {
  const [change] = changes;
  if (changes.length !== 1 || change?.type !== "position" || !change.position) return { changes };
  // The pointer lets go where it is, and the node stays where people have seen it.
  if (!change.dragging) return { changes: last ? [{ ...change, position: last.position }] : changes };
  const dragged = nodes.find(({ id }) => id === change.id);
  if (!dragged) return { changes };
  const { store } = dragged.data;
  const others = nodes.flatMap(({ data }) => (data.store === store ? [] : boxOf(data.store)));
  const snap = snapTo({ ...boxOf(store), ...change.position }, others);
  return { changes: [{ ...change, position: snap.position }], snap };
}

function boxOf({ ui, measured$ }: AnyNodeStore): Box {
  const { x, y } = ui.position$.peek() ?? { x: 0, y: 0 };
  const { width, height } = measured$.peek() ?? { width: 0, height: 0 };
  return { x, y, width, height };
}
