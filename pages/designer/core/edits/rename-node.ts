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
export function renameNode({ flow, layout, nodes }: DesignerStore, id: string, newId: string): boolean {
  const former = nodes.peek(id);
  if (!former || !newId || nodes.peek(newId)) return false;
  const { run, selected$, showSettings$, ui } = former;
  const kept = [selected$.peek(), showSettings$.peek(), run.status$.peek(), run.progress$.peek()] as const;
  layout.remember("nodes", newId, ui.uiData$.peek());
  if (!flow.renameNode(id, newId)) return false;
  const node = nodes.peek(newId);
  if (!node) return true;
  node.selected$.set(kept[0]);
  node.showSettings$.set(kept[1]);
  node.run.status$.set(kept[2]);
  node.run.progress$.set(kept[3]);
  return true;
}
