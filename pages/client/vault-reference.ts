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

/** Tells whether a value has the form that choices from the vault get. A bare "type,name,key" may be a text like any other. */
export function isChosenReference(kind: VaultReferenceKind, value: unknown): boolean {
  return String(value).startsWith(prefixes[kind]) && parseVaultReference(kind, value) !== undefined;
}

export function formatVaultReference(kind: VaultReferenceKind, parts: ReferenceParts): string {
  return `${prefixes[kind]}${parts.join(",")}}}`;
}

/** Whatever stands before the name: others see blanks where we see none. */
const wrappedReferences = /\$\{\{[^{}]*?ZV_(?:SECRET|CREDENTIAL):[^]*?(?:\}\}|$)/gi;
/** Of a name within a text in JSON, which has a backslash before a quote. */
const letter = String.raw`(?:\\.|[^",\\])`;
const bareReferences = new RegExp(String.raw`(?<!\\)"${letter}+,${letter}+,(?:${letter}|,)+"`, "g");
/** By these a schema asks for something of the vault, in JSON. */
const vaultTypes = /"zavik\/(?:secret|credential)"|"ui:widget":"(?:secret|credential)"/g;

/** What in a value leads into the vault, however deep it lies. */
export function vaultReferencesIn(value: unknown, isBare = false): readonly string[] {
  const text = JSON.stringify(value) ?? "";
  const patterns = [wrappedReferences, vaultTypes, ...(isBare ? [bareReferences] : [])];
  return patterns.flatMap((pattern) => text.match(pattern) ?? []);
}

const types = secretTypes.join("|");
const name = String.raw`(?!\s)${letter}+`;
/** As inputs for secrets and credentials take it, too, in JSON. Lists of other words look much the same. */
const bareReference = new RegExp(String.raw`"(?:${types}|\w+_oauth2),${name},[^\s",]`);
/** Those of services are written like API_TOKEN, so lists of services aren't meant. */
const guessedReference = new RegExp(String.raw`"(?:Custom,${name},|(?:${types}),${name},\w+_)[^\s",]`);

/** Tells whether a value that somebody else has written leads into the vault, whatever the type of its input. */
export function namesSecret(value: unknown): boolean {
  const text = JSON.stringify(value) ?? "";
  return [wrappedReferences, bareReference].some((pattern) => text.search(pattern) >= 0);
}

/** Tells whether a text would name a secret where one is asked for, as far as those can guess who don't know the vault. */
export function guessesSecret(value: unknown): boolean {
  return guessedReference.test(JSON.stringify(value) ?? "");
}
