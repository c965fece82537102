/*
 * Tells whether a value points to an item of the vault, and if not, which text key says why. A
 * match is looked for first, then loading, then whether there is a value.
 */
import type { Readable } from "#/base/cell";
import type { Vaultlet } from "#/pages/client/records/vault";
import { parseVaultReference, type VaultReferenceKind } from "#/pages/client/vault-reference";

export interface VaultContents {
  readonly items$: Readable<readonly Vaultlet[]>;
  readonly loading$: Readable<boolean>;
}

type VaultFault = `$${VaultReferenceKind}${"Loading" | "NotFound" | "NotSet"}`;

/** What is wrong with a value that must point into the vault. Reads cells, so derive it. */
export function vaultFaultOf(
  kind: VaultReferenceKind,
  value: unknown,
  { items$, loading$ }: VaultContents,
): VaultFault | undefined {
  // An item already listed counts even while loading goes on. Once loading is over, an unmatched
  // "" for a secret gives "$secretNotSet", and other text "$secretNotFound".
  if (isInVault(kind, value, items$.value)) return undefined;
  if (loading$.value) return `$${kind}Loading`;
  return value ? `$${kind}NotFound` : `$${kind}NotSet`;
}

function isInVault(kind: VaultReferenceKind, value: unknown, items: readonly Vaultlet[]): boolean {
  const reference = parseVaultReference(kind, value);
  if (!reference) return false;
  const [type, name, keyOrId] = reference;
  return items.some((item) => {
    if (item.kind !== kind) return false;
    // A credential may have been renamed since.
    if (item.kind === "credential") return item.id === keyOrId;
    // Type, name and key must all match; an item without entries matches nothing.
    return item.type === type && item.name === name && item.value?.some(({ key }) => key === keyOrId);
  });
}
