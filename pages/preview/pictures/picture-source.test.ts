/*
 * Checks that the second address tried for a picture encodes a stray percent sign, stays on its
 * host, and is undefined when encoding changes nothing.
 */
import { expect, test } from "vitest";
import { otherPictureSource } from "./picture-source";

test.each([
  ["https://a.test/100%.png", "https://a.test/100%25.png"],
  [String.raw`https://a.test\@b.test/c.png`, "https://a.test/@b.test/c.png"],
  ["https://a.test/b.png", undefined],
])("what else to ask for when %s fails lies on the same host", (url, other) => {
  expect(otherPictureSource(url)).toBe(other);
});
