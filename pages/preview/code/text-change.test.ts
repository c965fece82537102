/*
 * Checks place and inserted text of the change, and that applying it to the former text gives the
 * new one.
 */
import { expect, test } from "vitest";
import { textChange } from "./text-change";

// Letters shared at the front don't count again at the back: "aaa" to "aa" shares two, so 2 to 3
// is cut.
test.each([
  ["a = 1\nb = 2", "a = 1\nc = 3\nb = 2", 6, "c = 3\n"],
  ["aaa", "aa", 2, ""],
  ["aa", "aaa", 2, "a"],
  ["abab", "ab", 2, ""],
  ["", "new", 0, "new"],
  ["old", "", 0, ""],
  ["one", "two", 0, "two"],
])("%j becomes %j by one change that leaves the rest in place", (former, text, place, inserted) => {
  const { from, to, insert } = textChange(former, text)!;
  expect([former.slice(0, from) + insert + former.slice(to), from, insert]).toEqual([text, place, inserted]);
});
