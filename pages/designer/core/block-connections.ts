import { derive } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { compareNames } from "#/base/name-order";
import { oncePerObject } from "#/base/once-per-object";
import type { BlockMeta } from "#/pages/flow/model/package/node-meta";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import type { ConnectorStore } from "#/pages/flow/workspace/connector-store";

/** The outside services that a block works with, and whether the user has connected each. Reads cells. */
export function connectionsOf(
  block: BlockMeta | undefined,
  connectors: Pick<ConnectorStore, "getConnection$">,
): readonly (readonly [provider: string, isConnected: boolean])[] {
  return [...providersOf(block)].toSorted(compareNames).flatMap((provider) => {
    const isConnected = connectors.getConnection$(provider).value;
    return isConnected === undefined ? [] : [[provider, isConnected] as const];
  });
}

/** Those of a subflow are those of all that runs in it. It may hold itself. */
function providersOf(block: BlockMeta | undefined): ReadonlySet<string> {
  const providers = new Set<string>();
  const running = new Set<BlockMeta>(block && [block]);
  // The loop goes on to what it adds.
  for (const each of running) {
    if (each.blockType === "task") {
      const [, provider] = /^@connector\/([^/]+)$/.exec(each.packageMeta.packageName) ?? [];
      if (provider) providers.add(provider);
    } else if (each.blockType === "subflow") {
      for (const inner of blocksIn(each).value) running.add(inner);
    }
  }
  return providers;
}

/** The blocks that others share, as only these have services. Followed once: hundreds of nodes may run a large subflow. */
const blocksIn = oncePerObject(({ nodes }: SubflowBlockMeta) =>
  derive(() => {
    const blocks = Array.from(nodes.values(), ({ $ }) => $.blockMeta.value);
    return [
      ...new Set(blocks.filter((block) => block?.blockType === "task" || block?.blockType === "subflow")),
    ];
  }, sameItems),
);
