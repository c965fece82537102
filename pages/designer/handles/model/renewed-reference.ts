import type { Credential } from "#/contracts/vault";
import { formatVaultReference, parseVaultReference } from "#/pages/client/vault-reference";

/** A reference with the name that its credential has by now; nothing where there is nothing to change. */
export function renewedReference(value: unknown, credentials: readonly Credential[]): string | undefined {
  const id = parseVaultReference("credential", value)?.[2];
  const credential = credentials.find((each) => each.id === id);
  if (!credential) return undefined;
  const reference = formatVaultReference("credential", [credential.type, credential.name, credential.id]);
  return reference === value ? undefined : reference;
}
