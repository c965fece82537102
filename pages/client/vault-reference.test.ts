import { expect, test } from "vitest";
import { parseVaultReference } from "./vault-reference";

test.each([
  ["${{ZV_SECRET:Custom,mydb,user}}", ["Custom", "mydb", "user"]],
  ["Custom,mydb,user,more", ["Custom", "mydb", "user"]],
  ["${{ZV_SECRET:Custom,,user}}", undefined],
  ["", undefined],
  [5, undefined],
])("the value %j names the secret %j", (value, parts) => {
  expect(parseVaultReference("secret", value)).toEqual(parts);
});
