import type { BlockMeta } from "#/pages/flow/model/package/node-meta";
import type { ConnectorStore } from "#/pages/flow/workspace/connector-store";

/** The outside services that a block works with, and whether the user has connected each. Reads cells. */
export function connectionsOf(
  block: BlockMeta | undefined,
  connectors: Pick<ConnectorStore, "getConnection$">,
): readonly (readonly [provider: string, isConnected: boolean])[] {
  return [...providersOf(block)]
    .toSorted((a, b) => a.localeCompare(b))
    .flatMap((provider) => {
      const isConnected = connectors.getConnection$(provider).value;
      return isConnected === undefined ? [] : [[provider, isConnected] as const];
    });
}

/** Those of a subflow are those of its nodes. It may hold itself. */
function providersOf(
  block: BlockMeta | undefined,
  providers = new Set<string>(),
  seen = new Set<BlockMeta>(),
): ReadonlySet<string> {
  if (!block || seen.has(block)) return providers;
  seen.add(block);
  if (block.blockType === "task") {
    const [, provider] = /^@connector\/([^/]+)$/.exec(block.packageMeta.packageName) ?? [];
    if (provider) providers.add(provider);
  } else if (block.blockType === "subflow") {
    for (const node of block.nodes.values()) providersOf(node.$.blockMeta.value, providers, seen);
  }
  return providers;
}
