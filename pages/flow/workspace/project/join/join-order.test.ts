/*
 * Checks the joined order of two edited lists, with each letter standing for one name.
 */
import { expect, test } from "vitest";
import { joinOrder } from "./join-order";

// In the fourth case x follows a in the second list; the first has moved a last, so x lands behind
// it: bcdax.
test.each([
  ["both add at the end", "abc", "abcx", "abcy", "abcxy"],
  ["both add at the start", "abc", "xabc", "yabc", "xyabc"],
  ["both add in between", "abc", "axbc", "abyc", "axbyc"],
  ["one moves, one adds behind what has moved", "abcd", "bcda", "axbcd", "bcdax"],
  ["both move others", "abcd", "bcda", "acdb", "cdba"],
  ["both move the same", "abcd", "bacd", "bcda", "bacd"],
  ["one takes away", "abcd", "abd", "abcxd", "abcxd"],
  ["one takes away what the other has", "abcd", "abd", "abcd", "abcd"],
])("%s", (_, base, first, second, joined) => {
  expect(joinOrder(base.split(""), first.split(""), second.split("")).join("")).toBe(joined);
});
