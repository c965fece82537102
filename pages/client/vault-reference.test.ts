import { expect, test } from "vitest";
import { namesSecret, parseVaultReference } from "./vault-reference";

test.each([
  ["${{ZV_SECRET:Custom,mydb,user}}", ["Custom", "mydb", "user"]],
  ["Custom,mydb,user,more", ["Custom", "mydb", "user"]],
  ["${{ZV_SECRET:Custom,,user}}", undefined],
  ["", undefined],
  [5, undefined],
])("the value %j names the secret %j", (value, parts) => {
  expect(parseVaultReference("secret", value)).toEqual(parts);
});

test.each([
  ["${{ZV_SECRET:Custom,mydb,user}}", true],
  ["before ${{\n ZV_SECRET:Custom,mydb,user}}", true],
  ["${{ZV_SECRET:Custom,mydb,user\u2028}}", true],
  ["${{\u200bzv_secret:Custom,mydb,user}}", true],
  ["${{OTHER:Custom,mydb,user}}", false],
  ['Custom,"mydb",user', true],
  ["Name,Email,Phone", false],
])("tells whether somebody else's value %j names a secret: %s", (value, expected) => {
  expect(namesSecret({ deep: [value] })).toBe(expected);
});
