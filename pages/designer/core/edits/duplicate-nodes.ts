import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf } from "#/base/read-fields";
import type { NodeData } from "#/pages/flow/model/manifest/manifest";
import { numberedTitle } from "#/pages/flow/model/node-ids";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import { withOwnTexts } from "#/pages/flow/model/translations/copy-translation";
import { translationKeyOf } from "#/pages/flow/model/translations/translation-tables";
import type { NewScripts } from "#/pages/flow/workspace/files/new-scripts";
import type { DesignerStore } from "../designer-store";
import { placesOfCopies } from "../layout/beside-others";
import { addInSteps } from "./add-in-steps";

/**
 * Adds copies of nodes a little further, and selects them. A copy keeps constants and their types, but no links. Fails where
 * the flow has no room for them.
 */
export async function duplicateNodes(designer: DesignerStore, nodeIds: readonly string[]): Promise<void> {
  const { flow, layout, nodes } = designer;
  if (!designer.editable) return;
  const originals = nodeIds.flatMap((nodeId) => nodes.peek(nodeId) ?? []);
  flow.manifest.checkRoom(originals.map(({ meta }) => meta.manifest.toJSON())); // before they get scripts of their own
  const places = placesOfCopies(designer, originals);
  const scripts = designer.services.project.editor.newScripts(flow);
  const ids: string[] = [];
  await addInSteps(
    originals.map((node, index) => ({ node, position: places[index]! })),
    ({ node }) => node.meta.manifest.toJSON(),
    (some) => {
      const copies = some.map(({ node, position }) => {
        const copy = copyOf(designer, node.meta, scripts);
        const { contentWidth, sections } = node.ui.uiData$.peek();
        layout.remember("nodes", copy.node_id, { contentWidth, sections, rfNode: { position } });
        ids.push(copy.node_id);
        return copy;
      });
      flow.upsertNodes(withOwnTexts(copies, flow.translations.tables));
    },
  );
  designer.goOnWith(ids.flatMap((id) => nodes.peek(id) ?? []));
}

function copyOf({ flow }: DesignerStore, node: NodeMeta, scripts: NewScripts): NodeData {
  const { id, number } = flow.nodeIds.next(node.nodeId);
  const data = node.manifest.toJSON();
  const constants = listOf(data.inputs_from).flatMap((entry) => {
    const { handle, value, schema_overrides } = fieldsOf(entry);
    return value === undefined ? [] : { handle, value, schema_overrides };
  });
  const script = node.$.scriptletEntry.peek();
  const { slots, ...ownData } = data;
  return {
    ...ownData,
    // A slotflow fills one slot only, so that of a subflow stays with the first node.
    ...(node.manifest.nodeType === "task" && slots !== undefined && { slots }),
    node_id: id,
    // One that stands among the translations goes by its key.
    ...(typeof data.title === "string" &&
      translationKeyOf(data.title) === undefined && { title: numberedTitle(data.title, number) }),
    ...(data.inputs_from !== undefined && { inputs_from: constants }),
    ...(script && { task: withEntry(data.task, scripts.copy(script)) }),
  };
}

/** The same inline task with a script of its own. */
export function withEntry(task: unknown, entry: string): unknown {
  const { executor } = fieldsOf(task);
  if (!isRecord(task) || !isRecord(executor)) return task;
  return { ...task, executor: { ...executor, options: { ...fieldsOf(executor.options), entry } } };
}
