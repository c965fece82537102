/*
 * Checks that hex codes are read and written in one normal form, and that converting to HSV and
 * back loses nothing.
 */
import { expect, test } from "vitest";
import { fromHsv, readHex, toHsv, writeHex } from "./color";

test.each([
  ["#7d7fe9", "#7D7FE9"],
  ["abc", "#AABBCC"],
  ["#abc8", "#AABBCC88"],
  ["#12345678", "#12345678"],
  ["#12345", undefined],
  ["red", undefined],
])("%s is read as %s", (text, code) => {
  // An opaque "FF" is left out, so six-digit codes compare as six digits.
  const colour = readHex(text);
  expect(colour && writeHex(colour.rgb, colour.alpha === "FF" ? "" : colour.alpha)).toBe(code);
});

test("every colour survives the way to hue, saturation and value, and back", () => {
  // 4099 is 4096 + 3, so each step moves both green and blue, and 4094 colours are tried.
  for (let code = 0; code < 0xffffff; code += 4099) {
    const rgb = [code >> 16, (code >> 8) & 255, code & 255] as const;
    expect(writeHex(fromHsv(toHsv(rgb)))).toBe(writeHex(rgb));
  }
});
