import { slotflowNameOf } from "../identifiers";
import type { NodeMeta } from "./node-meta";
import type { PackageMeta } from "./package-meta";
import type { FlowLike } from "./shared-block";

/** What removed nodes used, and nobody else in the package's manifests does. */
export interface LeftBehind {
  /** Names. */
  readonly slotflows: readonly string[];
  /** Paths of scripts. */
  readonly scripts: readonly string[];
}

/**
 * The nodes of a slotflow that nobody uses any more go with it, and so does what only they used. That of a task stays: copies
 * of such nodes share theirs, and a task that is put back can take it up again.
 */
export function leftBehind(packageMeta: PackageMeta, removed: readonly NodeMeta[]): LeftBehind {
  const slotflows = new Set<FlowLike>();
  const leaving = new Set(removed);
  const staying = () =>
    packageMeta
      .flowLikes()
      .flatMap((flow) => [...flow.nodes.$.peek().values()])
      .filter((node) => !leaving.has(node));
  /** How often nodes that stay use each slotflow. */
  const uses = new Map<string, number>();
  const count = (node: NodeMeta, change: number) => {
    for (const name of slotflowsOf(node)) uses.set(name, (uses.get(name) ?? 0) + change);
  };
  for (const node of staying()) count(node, 1);

  for (const node of leaving) {
    if (node.manifest.nodeType === "task") continue;
    for (const name of slotflowsOf(node)) {
      const slotflow = packageMeta.slotflows.byName.peek(name);
      if (!slotflow || uses.get(name)) continue;
      slotflows.add(slotflow);
      for (const own of slotflow.nodes.$.peek().values()) {
        if (leaving.has(own)) continue;
        leaving.add(own); // the loop goes on to it
        count(own, -1);
      }
    }
  }

  const scripts = new Set([...leaving].flatMap((node) => node.$.scriptletEntry.peek() ?? []));
  if (scripts.size > 0) for (const node of staying()) scripts.delete(node.$.scriptletEntry.peek() ?? "");
  return {
    slotflows: [...slotflows].map((slotflow) => slotflow.manifestName),
    scripts: [...scripts],
  };
}

function slotflowsOf({ manifest }: NodeMeta): readonly string[] {
  if (manifest.nodeType !== "task" && manifest.nodeType !== "subflow") return [];
  return manifest.$.slots.peek()?.map(({ slotflow }) => slotflowNameOf(slotflow)) ?? [];
}
