/*
 * Checks that the host shown is the one the URL parser finds, not what stands before an "@". Only
 * the origin is replaced, so 茶 in a path isn't percent-encoded, and a text that doesn't parse
 * keeps its wording.
 */
import { expect, test } from "vitest";
import { shownAddress } from "./shown-address";

test.each([
  ["https://zh.wikipedia.org/wiki/茶?a=b#c", "https://zh.wikipedia.org/wiki/茶?a=b#c"],
  ["https://bank.example\u2044login.evil.example/a", "https://bank.xn--examplelogin-xk0g.evil.example/a"],
  ["https://bank.example  and more@evil.example/a", "https://evil.example/a"],
  ["https://bank.example\n@evil.example/\u202Egnp", "https://evil.example/gnp"],
  ["not an address", "not an address"],
])("of %s one sees where it leads", (address, shown) => {
  expect(shownAddress(address)).toBe(shown);
});
