/*
 * Checks which line breaks at the end of a secret's value are dropped before it goes to the vault,
 * and that this stays quick for a long run of them.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { draftOf, toSecretInput } from "./secret-draft";

const valueOf = (written: string) => {
  const value = [{ key: "API_TOKEN", value: written }];
  return toSecretInput(draftOf({ name: "Weather", type: "Custom", value } as never)).value?.[0]?.value;
};

test.each([
  ["key\n", "key"],
  ["key\r\n\n", "key"],
  ["-----BEGIN KEY-----\nMIIE\n-----END KEY-----\n", "-----BEGIN KEY-----\nMIIE\n-----END KEY-----\n"],
])("of the value %j, the vault gets %j", (written, stored) => {
  expect(valueOf(written)).toBe(stored);
});

// The breaks stand before the text, so none may be dropped. A pattern that tried again from each
// of the 100,000 breaks would take about five billion steps.
test("a value with thousands of empty lines is read in a moment", () => {
  const value = `${"\n".repeat(100_000)}key`;
  const workedMs = countWork();
  expect(valueOf(value) === value).toBe(true);
  expect(workedMs()).toBeLessThan(1500);
});
