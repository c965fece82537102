import { persistedCell } from "#/base/persisted-cell";
import { sha1Hex } from "#/base/sha1-hex";
import { namesSecret } from "#/pages/client/vault-reference";
import { type CopiedNodes, fromClipboard, toClipboardText } from "./copied-nodes";

/** By this the last nodes that were copied here, in any window, are known again. */
const lastCopy$ = persistedCell<string>({
  key: "zavik-copied-nodes",
  read: (text) => text ?? "",
  write: (digest) => digest,
});

const digestOf = (copied: CopiedNodes | undefined) => sha1Hex(JSON.stringify(copied ?? null));

export async function rememberCopy(copied: CopiedNodes): Promise<void> {
  lastCopy$.set(await digestOf(fromClipboard("", toClipboardText(copied)))); // as they are read there
}

/**
 * What nodes from the clipboard bring along, which any page may have put there. A run gives them the secrets that their
 * values name, so only the user's own copies name any.
 */
export async function asPasted(copied: CopiedNodes): Promise<CopiedNodes> {
  if ((await digestOf(copied)) === lastCopy$.readStored()) return copied;
  const nodes = copied.nodes.map((node) => (node.data ? { ...node, data: withoutSecrets(node.data) } : node));
  return { ...copied, nodes };
}

function withoutSecrets<Data extends object>(data: Data): Data {
  const text = JSON.stringify(data, (name, field: unknown) =>
    name === "value" && namesSecret(field) ? null : field,
  );
  return JSON.parse(text) as Data;
}
