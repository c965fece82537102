import { isRecord } from "#/base/is-record";
import { isOwnCopy } from "#/pages/client/own-copy";
import { namesSecret } from "#/pages/client/vault-reference";
import type { CopiedNodes } from "./copied-nodes";

/**
 * What nodes from the clipboard bring along, which any page may have put there. A run gives them the secrets that their
 * values name, so only the user's own copies name any.
 */
export async function asPasted(copied: CopiedNodes): Promise<CopiedNodes> {
  if (await isOwnCopy(copied)) return copied;
  const nodes = copied.nodes.map((node) =>
    node.data ? { ...node, data: withoutSecrets(node.data) as typeof node.data } : node,
  );
  return { ...copied, nodes };
}

function withoutSecrets(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(withoutSecrets);
  if (!isRecord(data)) return data;
  return Object.fromEntries(
    Object.entries(data).map(([name, field]) => {
      if (name === "value") return [name, withoutSecret(field)]; // what is within it has been looked through, too
      // The options of a type become values, under whatever labels.
      const isOptions = name === "enum" && Array.isArray(field);
      return [name, isOptions ? field.map(withoutSecret) : withoutSecrets(field)];
    }),
  );
}

const withoutSecret = (value: unknown): unknown => (namesSecret(value) ? null : value);
