import { isOwnCopy } from "#/pages/client/own-copy";
import { namesSecret } from "#/pages/client/vault-reference";
import type { CopiedNodes } from "./copied-nodes";

/**
 * What nodes from the clipboard bring along, which any page may have put there. A run gives them the secrets that their
 * values name, so only the user's own copies name any.
 */
export async function asPasted(copied: CopiedNodes): Promise<CopiedNodes> {
  if (await isOwnCopy(copied)) return copied;
  const nodes = copied.nodes.map((node) => (node.data ? { ...node, data: withoutSecrets(node.data) } : node));
  return { ...copied, nodes };
}

function withoutSecrets<Data extends object>(data: Data): Data {
  const text = JSON.stringify(data, (name, field: unknown) =>
    name === "value" && namesSecret(field) ? null : field,
  );
  return JSON.parse(text) as Data;
}
