import { errorMessageOf } from "#/base/error-message";
import type { Vaultlet } from "#/pages/client/records/vault";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";

const refusals: readonly (readonly [RegExp, string])[] = [
  [/^ /, "can't start with space"],
  [/ $/, "can't end with space"],
  [/[/\\`]/, "can't contain /, \\, ` characters"],
];

/** Fails with what the name's field says when no item of the vault, and no key, may have this name. */
export function validateVaultName(name: string): void {
  for (const [pattern, message] of refusals) if (pattern.test(name)) throw new Error(message);
}

export interface NameOptions {
  /** What the item is called already. */
  readonly own: string | undefined;
  readonly isTaken: (name: string) => boolean;
}

type Check = readonly [isBroken: boolean, fault: PageTextKey];

const maxLength = 50;

/** What the field of an item's name says about it, if anything. The first broken rule counts. */
export function itemNameFault(
  kind: Vaultlet["kind"],
  name: string,
  { own, isTaken }: NameOptions,
  t: PageTranslate,
): string | undefined {
  if (name && name === own) return undefined;
  const length: Check = [name.length > maxLength, `vault.error-tips-${kind}-name-too-long`];
  const comma: Check = [name.includes(","), `vault.error-tips-${kind}-name-invalid`];
  return nameFault(name, t, [
    [name === "", `vault.error-tips-missing-${kind}-name`],
    ...(kind === "secret" ? [length, comma] : [comma, length]),
    [isTaken(name), `vault.error-tips-${kind}-name-duplicated`],
  ]);
}

export function secretKeyFault(key: string, isRepeated: boolean, t: PageTranslate): string | undefined {
  return nameFault(key, t, [
    [key === "", "vault.error-tips-missing-secret-key"],
    [key.includes(","), "vault.error-tips-secret-key-invalid"],
    [key.length > maxLength, "vault.error-tips-secret-key-too-long"],
    [isRepeated, "vault.error-tips-secret-key-duplicated"],
  ]);
}

function nameFault(name: string, t: PageTranslate, checks: readonly Check[]): string | undefined {
  const broken = checks.find(([isBroken]) => isBroken);
  if (broken) return t(broken[1]);
  try {
    validateVaultName(name);
    return undefined;
  } catch (error) {
    return errorMessageOf(error);
  }
}
