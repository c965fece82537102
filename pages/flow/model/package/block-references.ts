import { batch } from "#/base/cell";
import { makeBlockResourceName, parseBlockResourceName } from "../identifiers";
import type { PackageMeta } from "./package-meta";

/** Follows a shared block to its new name, in every node of the package that uses it. */
export function renameBlockReferences(
  packageMeta: PackageMeta,
  type: "task" | "subflow",
  name: string,
  newName: string,
): void {
  batch(() => {
    for (const flow of packageMeta.flowLikes()) {
      for (const node of flow.manifest.nodes.$.peek().values()) {
        const reference =
          node.nodeType === type && (node.nodeType === "task" ? node.$$.task : node.$$.subflow);
        if (reference && wholeNameOf(reference.peek()) === name) reference.set(newName);
      }
    }
  });
}

/** Whoever writes a manifest by hand may leave out that a block is the package's own. */
function wholeNameOf(reference = ""): string {
  const { packageName, blockName } = parseBlockResourceName(reference);
  return makeBlockResourceName(packageName, blockName);
}
