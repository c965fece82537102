import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { Viewport } from "#/pages/designer/core/geometry";

/** Beside the tools above a flow. */
const corner = { x: 20, y: 120 };

/**
 * Where people look when they open a flow; nothing where they are to see all of it. An empty one shows from near where it
 * begins: its ends lie too far apart to be read together.
 */
export function firstView({ ends, nodes, view }: DesignerStore): Viewport | undefined {
  const known = view.viewport$.peek();
  const begin = ends.get("input")?.ui.position$.peek();
  if (known || !begin || view.viewMode$.peek() === "block" || nodes.$.peek().size > 0) return known;
  return { x: corner.x - begin.x, y: corner.y - begin.y, zoom: 1 };
}
