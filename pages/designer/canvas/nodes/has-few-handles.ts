import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { mostDrawn } from "../large-flow/use-drawn-elements";

/** Three hundred of the largest steps have as many. Each takes ten kilobytes once it has a row. */
const mostHandles = 60_000;

/**
 * Whether there would be room for the rows of all nodes, if they were like this one. A thousand nodes may run the same
 * block, and that may have a thousand handles. Reads cells.
 */
export function hasFewHandles({ meta: { $ } }: NodeStore, { nodes }: DesignerStore): boolean {
  const handles = $.allInputHandleNames.value.length + $.allOutputHandleNames.value.length;
  return handles * Math.min(nodes.size, mostDrawn.nodes) <= mostHandles;
}
