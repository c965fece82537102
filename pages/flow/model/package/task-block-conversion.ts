import { posixPath } from "#/base/posix-path";
import { rewriteNodeId } from "../links";
import { nonDefaultScriptletTitle } from "../manifest-name";
import { createManifest } from "../manifest/manifest";
import type { NodeMeta } from "./node-meta";
import type { FlowLike } from "./shared-block";

export interface TaskBlockConversion {
  /** The manifest of the new block. */
  readonly text: string;
  /** The script, with its path from the new block's folder. Copy it before `replaceNode`, and remove the old one last. */
  readonly script: { readonly from: string; readonly to: string } | undefined;
  /** Puts a node of the new block in the place of the old one, with its links and how it is run, and answers its id. */
  readonly replaceNode: (blockResourceName: string) => string;
}

/** Plans how the script of a node becomes a block that every flow can use. Nothing for a node without a script of its own. */
export function planTaskBlockConversion(
  flow: FlowLike,
  node: NodeMeta,
  title?: string,
): TaskBlockConversion | undefined {
  const block = node.$.blockMeta.peek();
  if (block?.blockType !== "scriptlet" || !flow.manifest.writable) return undefined;
  const from = node.$.scriptPath.peek();
  const to = from && (from.endsWith(".py") ? "__init__.py" : `main${posixPath.extname(from)}`);
  const { manifest } = node;

  const task = createManifest("task", "", "", true);
  task.adoptFields(block.manifest);
  task.$$.title.set(title || nonDefaultScriptletTitle(manifest.$.title.peek()));
  task.$$.description.set(manifest.$.description.peek());
  task.$$.icon.set(manifest.$.icon.peek());
  const executor = task.$.executor.peek();
  if (executor && "options" in executor && to) {
    task.$$.executor.set({ ...executor, options: { ...executor.options, entry: to } });
  }
  const text = task.takeText() ?? "";
  task.dispose();

  return {
    text,
    script: from && to ? { from, to } : undefined,
    replaceNode(blockResourceName) {
      const { id } = flow.nodeIds.next(blockResourceName.replace(/^.*::/s, ""));
      const { inputs_from, timeout, progress_weight, ignore } = manifest.toJSON();
      flow.upsertNodes([
        { node_id: id, task: blockResourceName, inputs_from, timeout, progress_weight, ignore },
      ]);
      rewriteNodeId(flow.manifest, node.nodeId, id);
      if (flow.manifestType === "subflow") {
        const { forward_previews } = flow.manifest.$$;
        forward_previews.set(forward_previews.peek()?.map((own) => (own === node.nodeId ? id : own)));
      }
      flow.removeNodes([node.nodeId]);
      return id;
    },
  };
}
