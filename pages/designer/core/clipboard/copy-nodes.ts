/*
 * Turns the selection of a designer into plain data that can be written to the clipboard. Each
 * selected node gives its manifest data, its look, its package and its script's source, and a
 * comment gives only its look. The texts they refer to are gathered last, from the nodes that were
 * really taken. Pasting uses `nameOf` too, so both sides compare packages by the same name.
 */
import { isDefined } from "#/base/is-defined";
import { fieldsOf, listOf } from "#/base/read-fields";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import { textIn, translationKeysIn } from "#/pages/flow/model/translations/translation-tables";
import { CommentNodeStore } from "../comments/comment-node-store";
import type { DesignerStore } from "../designer-store";
import type { CopiedNode, CopiedNodes } from "./copied-nodes";

/** What is selected, for the clipboard. Nodes whose block isn't there stay; so do links to what isn't copied. */
export function copySelectedNodes(designer: DesignerStore): CopiedNodes | undefined {
  const { flow, selected$ } = designer;
  const stores = selected$.peek();
  // Collected before any node is copied, since a link may come from a node later in the selection.
  const ids = new Set(stores.map(({ nodeId }) => nodeId));
  const nodes = stores
    .map((store): CopiedNode | undefined => {
      const { nodeId } = store;
      const ui = store.ui.uiData$.peek();
      if (store instanceof CommentNodeStore) return { nodeId, type: "comment", ui };
      const data = copyNode(designer, store.meta, ids);
      return data && { nodeId, ui, ...data };
    })
    .filter(isDefined);
  if (nodes.length === 0) return undefined;
  const { packageMeta, translations } = flow;
  const keys = [...translationKeysIn(nodes)];
  const textsIn = (language: "en" | "zh-CN") => {
    const table = translations.tables[language].peek();
    // A key without a text in this language is left out, so the table holds no undefined entries.
    return Object.fromEntries(
      keys.flatMap((key) => (textIn(table, key) === undefined ? [] : [[key, textIn(table, key)!]])),
    );
  };
  return {
    flowPath: flow.manifestPath,
    packageName: nameOf(packageMeta),
    packageVersion: packageMeta.$.version.peek(),
    nodes,
    texts: { en: textsIn("en"), "zh-CN": textsIn("zh-CN") },
  };
}

function copyNode(
  { flow, services }: DesignerStore,
  { manifest, $ }: NodeMeta,
  ids: ReadonlySet<string>,
): Omit<CopiedNode, "nodeId" | "ui"> | undefined {
  const block = $.blockMeta.peek();
  if (!block) return undefined;
  const { slots: _slots, ignore: _ignore, progress_weight: _weight, ...data } = manifest.toJSON();
  const links = listOf(data.inputs_from).map((link) => {
    const { handle, value, from_node, schema_overrides } = fieldsOf(link);
    // With only "brew#3" selected, sources "brew#3" and "other" shrink to "brew#3". If none
    // remains, `from_node` is left out, but the input keeps its value.
    const sources = listOf(from_node).filter((source) => ids.has(fieldsOf(source).node_id as string));
    return { handle, value, schema_overrides, ...(sources.length > 0 && { from_node: sources }) };
  });
  // A block without a package of its own counts as part of the flow's package.
  const packageMeta = "packageMeta" in block ? block.packageMeta : flow.packageMeta;
  const script = $.scriptPath.peek();
  return {
    type: manifest.nodeType,
    data: { ...data, ...(data.inputs_from !== undefined && { inputs_from: links }) },
    packageName: nameOf(packageMeta),
    packageVersion: packageMeta.$.version.peek(),
    scriptletSource: script && services.project.files.read(script),
  };
}

/** The name under which other packages know it. */
export function nameOf({ manifest, packageName }: DesignerStore["flow"]["packageMeta"]): string {
  // An empty name falls back as well, not just a missing one.
  return manifest.$.name.peek() || packageName;
}
