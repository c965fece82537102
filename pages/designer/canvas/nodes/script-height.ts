import { fieldsOf } from "#/base/read-fields";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";

/** In pixels, as the editor of scripts has them. */
const lineHeight = 19.2;
const margins = 10;
const headHeight = 42;
const [least, most] = [100, 600];

/** So many letters stand on a line of a node that nobody has made wider. */
const lineLength = 50;

/** How tall a script will stand on its node, before anybody has seen it there. */
export function scriptHeight(text = ""): number {
  const rows = text
    .split("\n", most / lineHeight)
    .reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / lineLength)), 0);
  return Math.min(most, Math.max(least, rows * lineHeight + margins));
}

/** How much of a node whose sections nobody has seen yet belongs to its script. Reads cells. */
export function scriptRoom({ meta, ui }: NodeStore, { services }: Pick<DesignerStore, "services">): number {
  const path = meta.$.scriptletEntry.value;
  if (path === undefined) return 0;
  const { cardCollapsed, manualHeight } = fieldsOf(ui.sectionState("scriptlet"));
  if (cardCollapsed === true) return headHeight;
  const height =
    typeof manualHeight === "number" ? manualHeight : scriptHeight(services.project.files.read(path));
  return headHeight + height;
}
