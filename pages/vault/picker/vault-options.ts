import { secretTypes, type Vaultlet } from "#/pages/client/records/vault";
import {
  formatVaultReference,
  parseVaultReference,
  type VaultReferenceKind,
} from "#/pages/client/vault-reference";
import type { Option } from "#/pages/kit/fields/option";
import { credentialTypeLabel, credentialTypes } from "../credentials/credential-types";
import { secretTemplates } from "../secrets/secret-types";
import { vaultItemIcon } from "../vault-icons";

/** Stand for what somebody else shall have in a vault of their own. */
export const vaultTemplates: readonly Vaultlet[] = [
  ...secretTypes.filter((type) => type !== "Custom").map((type) => secretTemplates[type]),
  ...credentialTypes.map((type) => ({
    id: "0",
    name: credentialTypeLabel(type),
    kind: "credential" as const,
    type,
    updatedAt: 0,
    metadata: { isUserDefined: false },
  })),
];

/** What a value can refer to: every key of the secrets, or the credentials. */
export function vaultOptions(kind: VaultReferenceKind, items: readonly Vaultlet[], dark: boolean): Option[] {
  return items.flatMap((item) => {
    if (item.kind !== kind) return [];
    const { type, name } = item;
    const look = { icon: vaultItemIcon(item, dark), keywords: type };
    if (item.kind === "credential")
      return [{ value: formatVaultReference(kind, [type, name, item.id]), label: name, ...look }];
    return (item.value ?? []).map(({ key }) => ({
      value: formatVaultReference(kind, [type, name, key]),
      label: secretKeyLabel(name, key),
      ...look,
    }));
  });
}

/** The key comes first: it must be seen where the room is short. */
const secretKeyLabel = (name: string, key: string): string => `${key} · ${name}`;

/** What a value refers to, also where the vault doesn't hold it. */
export function labelOfReference(kind: VaultReferenceKind, value: string): string {
  const [, name = "", key = ""] = parseVaultReference(kind, value) ?? [];
  return kind === "secret" ? secretKeyLabel(name, key) : name;
}

/**
 * The value as the vault knows it today. It is the credential's id that counts, so one that is called otherwise now gets
 * its new name.
 */
export function currentReference(
  kind: VaultReferenceKind,
  value: string,
  items: readonly Vaultlet[],
): string {
  const parts = parseVaultReference(kind, value);
  if (!parts) return "";
  const item = kind === "credential" && items.find(({ id }) => id === parts[2]);
  return formatVaultReference(kind, item ? [item.type, item.name, item.id] : parts);
}
