import { parseBlockResourceName } from "#/pages/flow/model/identifiers";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";

/** What stops working without a package: the titles of all nodes that are made of its blocks. */
export function usersOfPackage(open: PackageMeta, name: string): readonly string[] {
  const nodes = open.flowLikes().flatMap((flow) => [...flow.nodes.$.peek().values()]);
  const users = nodes.filter(({ manifest }) => {
    const { task, subflow } = manifest.toJSON();
    return [task, subflow].some(
      (block) => typeof block === "string" && parseBlockResourceName(block).packageName === name,
    );
  });
  return [...new Set(users.map(({ nodeId, $ }) => $.title.peek() || nodeId))];
}
