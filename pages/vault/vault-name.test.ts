/*
 * Checks the naming rules in tables: the plain refusals of `validateVaultName` first, then
 * `itemNameFault`, where the order of the rules depends on the kind of item.
 */
import { expect, test } from "vitest";
import type { PageTranslate } from "#/texts/page-texts";
import { itemNameFault, validateVaultName } from "./vault-name";

test.each([
  ["", undefined],
  ["my key", undefined],
  [" key/", "can't start with space"],
  ["key ", "can't end with space"],
  ["a\\b", "can't contain /, \\, ` characters"],
])("the name %j: %s", (name, refusal) => {
  const check = () => validateVaultName(name);
  if (refusal) expect(check).toThrow(refusal);
  else expect(check).not.toThrow();
});

const isTaken = (name: string) => name === "mail" || name === "bank";
/**
 * One character over the limit of 50, so `slice(1)` is just allowed. With a comma added it breaks
 * two rules at once, of which secrets report the length and credentials the comma.
 */
const long = "x".repeat(51);
test.each([
  ["secret", "", "missing-secret-name"],
  ["secret", long.slice(1), undefined],
  ["secret", `${long},`, "secret-name-too-long"],
  ["credential", `${long},`, "credential-name-invalid"],
  ["secret", "bank", "secret-name-duplicated"],
  ["credential", "mail", undefined], // its own name
  ["credential", "Mail/", "can't contain"],
] as const)("a %s that shall be called %j: %s", (kind, name, fault) => {
  // Returns the key itself, so the table can name parts of text keys.
  const t = ((key: string) => key) as PageTranslate;
  const said = itemNameFault(kind, name, { own: kind === "credential" ? "mail" : undefined, isTaken }, t);
  expect(said?.includes(fault ?? "") ? fault : said).toBe(fault);
});
