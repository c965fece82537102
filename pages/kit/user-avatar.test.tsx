/*
 * Covers names of several words, of one, with characters beyond 16 bits, and of spaces alone.
 */
import { expect, test } from "vitest";
import { avatarInitials } from "./user-avatar";

test.each([
  ["Alex Morgan", "AM"],
  [" ada  lovelace king ", "AL"],
  ["alex", "AL"],
  ["林晓雨", "林晓"],
  ["𠮷野家", "𠮷野"],
  ["x", "X"],
  [" ", ""],
])("the initials of %j are %j", (name, initials) => {
  expect(avatarInitials(name)).toBe(initials);
});
