import { expect, test } from "vitest";
import { draftOf, toSecretInput } from "./secret-draft";

test.each([
  ["key\n", "key"],
  ["key\r\n\n", "key"],
  ["-----BEGIN KEY-----\nMIIE\n-----END KEY-----\n", "-----BEGIN KEY-----\nMIIE\n-----END KEY-----\n"],
])("of the value %j, the vault gets %j", (written, stored) => {
  const draft = draftOf({
    name: "Weather",
    type: "Custom",
    value: [{ key: "API_TOKEN", value: written }],
  } as never);
  expect(toSecretInput(draft).value).toEqual([{ key: "API_TOKEN", value: stored }]);
});
