import { secretTypes } from "./records/vault";

/** The three parts of a value that points into the vault. */
type ReferenceParts = readonly [type: string, name: string, keyOrId: string];

/** A secret handle's value names one key of a secret, a credential handle's value one credential by its id. */
const prefixes = { secret: "${{ZV_SECRET:", credential: "${{ZV_CREDENTIAL:" };

export type VaultReferenceKind = keyof typeof prefixes;

/** Reads the whole form and the bare "type,name,key" too. Nothing for a value that points nowhere. */
export function parseVaultReference(kind: VaultReferenceKind, value: unknown): ReferenceParts | undefined {
  if (typeof value !== "string") return undefined;
  const prefix = prefixes[kind];
  const wrapped = value.startsWith(prefix) && value.endsWith("}}");
  const [type, name, keyOrId] = (wrapped ? value.slice(prefix.length, -2) : value).split(",");
  return type && name && keyOrId ? [type, name, keyOrId] : undefined;
}

export function formatVaultReference(kind: VaultReferenceKind, parts: ReferenceParts): string {
  return `${prefixes[kind]}${parts.join(",")}}}`;
}

/** In JSON, where other blanks than a space are written as "\n" or "\u000b". */
const wrappedReferences = /\$\{\{(?:\s|\\[a-z][\da-f]*)*ZV_(?:SECRET|CREDENTIAL):[^]*?(?:\}\}|$)/g;
const bareReferences = /"[^",]+,[^",]+,[^"]+"/g;
/** By these a schema asks for something of the vault, in JSON. */
const vaultTypes = /"zavik\/(?:secret|credential)"|"ui:widget":"(?:secret|credential)"/g;

/** What in a value leads into the vault, however deep it lies. */
export function vaultReferencesIn(value: unknown, isBare = false): readonly string[] {
  const text = JSON.stringify(value) ?? "";
  const patterns = [wrappedReferences, vaultTypes, ...(isBare ? [bareReferences] : [])];
  return patterns.flatMap((pattern) => text.match(pattern) ?? []);
}

/** As inputs for secrets and credentials take it, too, in JSON. Lists of other words look much the same. */
const bareReference = new RegExp(`"(?:${secretTypes.join("|")}|\\w+_oauth2),[^\\s",][^",]*,[^\\s",]`);

/** Tells whether a value that somebody else has written leads into the vault, whatever the type of its input. */
export function namesSecret(value: unknown): boolean {
  return vaultReferencesIn(value).length > 0 || bareReference.test(JSON.stringify(value) ?? "");
}
