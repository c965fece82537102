import { expect, test } from "vitest";
import { validateVaultName } from "./vault-name";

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
