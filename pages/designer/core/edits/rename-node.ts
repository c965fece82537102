import type { ReadableMap } from "#/base/reactive-map";
import type designerTexts from "#/texts/source/designer";
import type { DesignerStore } from "../designer-store";

type Refusal = keyof typeof designerTexts & `designer.nodeId${string}`;

/** Why a node can't have an id. Its own it always can. */
export function nodeIdRefusal(
  { nodes }: { readonly nodes: ReadableMap<string, unknown> },
  id: string,
  formerId: string,
): Refusal | undefined {
  if (id === "" || id === formerId) return undefined;
  if (!/^[\w-]*$/.test(id)) return "designer.nodeIdInvalid";
  if (id === "__proto__") return "designer.nodeIdBanned";
  return nodes.peek(id) ? "designer.nodeIdExists" : undefined;
}

/** Gives a node another id, under which it goes on as it was. Answers false when it can't have it. */
export function renameNode(designer: DesignerStore, id: string, newId: string): boolean {
  const { editable, flow, nodes } = designer;
  if (!editable || !newId || !nodes.peek(id) || nodes.peek(newId)) return false;
  designer.expectRename(id, newId);
  return flow.renameNode(id, newId);
}
