import type { Readable } from "#/base/cell";
import { fieldsOf, listOf } from "#/base/read-fields";
import { parseVaultReference, type VaultReferenceKind } from "#/pages/client/vault-reference";

/** A secret or a credential, as far as a value can point to it. */
interface VaultItem {
  readonly id: string;
  readonly kind: string;
  readonly type: string;
  readonly name: string;
  /** Of a secret: its entries, each with a `key`. */
  readonly value?: unknown;
}

export interface VaultContents {
  readonly items$: Readable<readonly VaultItem[]>;
  readonly loading$: Readable<boolean>;
}

type VaultFault = `$${VaultReferenceKind}${"Loading" | "NotFound" | "NotSet"}`;

/** What is wrong with a value that must point into the vault. Reads cells, so derive it. */
export function vaultFaultOf(
  kind: VaultReferenceKind,
  value: unknown,
  { items$, loading$ }: VaultContents,
): VaultFault | undefined {
  if (isInVault(kind, value, items$.value)) return undefined;
  if (loading$.value) return `$${kind}Loading`;
  return value ? `$${kind}NotFound` : `$${kind}NotSet`;
}

function isInVault(kind: VaultReferenceKind, value: unknown, items: readonly VaultItem[]): boolean {
  const reference = parseVaultReference(kind, value);
  if (!reference) return false;
  const [type, name, keyOrId] = reference;
  const own = items.filter((item) => item.kind === kind);
  if (kind === "credential") return own.some(({ id }) => id === keyOrId);
  return own.some(
    (item) =>
      item.type === type &&
      item.name === name &&
      listOf(item.value).some((entry) => fieldsOf(entry).key === keyOrId),
  );
}
