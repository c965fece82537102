/*
 * Reads the refusals through the English table, with "a" as the former name and both "a" and "b"
 * in use.
 */
import { expect, test } from "vitest";
import designer from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import { renamingMessage } from "./name-refusal";

test.each([
  ["handle", "", "Handle name cannot be empty"],
  ["handle", "a", undefined],
  ["handle", "b", "Duplicate with other handle"],
  ["handle", "constructor", undefined],
  ["group", "__proto__", "Group name cannot be __proto__"],
  ["field", "b", "Duplicate with other field"],
] as const)("the %s a can be called %j, or else people read why not", (what, name, message) => {
  const translate = tableTranslate(designer, "en");
  // "a" is in the list too, yet passes, because the former name is compared before duplicates are
  // looked for.
  expect(renamingMessage(translate, what, name, "a", ["a", "b"])).toBe(message);
});
