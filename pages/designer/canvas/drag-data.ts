import { signDrag } from "#/pages/client/own-drag";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";

/** Browsers know types in lower case only. */
const typeOf = (kind: string) => `application/zavik-designer/${kind.toLowerCase()}`;

/** What can be dragged onto the canvas, and how the drag names it. */
const kinds = {
  block: "sharedBlock",
  scriptlet: "scriptlet",
  value: "value",
  condition: "condition",
  slot: "slot",
  comment: "comment",
} as const;

type DraggedItem = Pick<QuickPickItem, "data"> & { readonly type: keyof typeof kinds };

export function setDragData(transfer: DataTransfer, { type, data }: DraggedItem): void {
  transfer.setData(typeOf(kinds[type]), data ?? type);
  signDrag(transfer);
  transfer.effectAllowed = type === "block" ? "copy" : "move";
}

/** Nothing for what belongs elsewhere. */
export function getDragData(transfer: DataTransfer): DraggedItem | undefined {
  const found = Object.entries(kinds).find(([, kind]) => transfer.types.includes(typeOf(kind)));
  return found && { type: found[0] as DraggedItem["type"], data: transfer.getData(typeOf(found[1])) };
}
