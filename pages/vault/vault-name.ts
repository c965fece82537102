const refusals: readonly (readonly [RegExp, string])[] = [
  [/^ /, "can't start with space"],
  [/ $/, "can't end with space"],
  [/[/\\`]/, "can't contain /, \\, ` characters"],
];

/** Fails with what the name's field says when no item of the vault, and no key, may have this name. @public */
export function validateVaultName(name: string): void {
  for (const [pattern, message] of refusals) if (pattern.test(name)) throw new Error(message);
}
