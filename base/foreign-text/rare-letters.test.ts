/*
 * Guards long texts in a single script against being hidden or cut. The 600 Thaana words exceed
 * both limits, 200 and 20, yet count as one change of script, since their first letters lie within
 * 0x80 of each other.
 */
import { expect, test } from "vitest";
import { withFewRareLetters, withoutRareLetters } from "./rare-letters";

test.each(["ދިވެހި ބަސް ", "ⵜⴰⵎⴰⵣⵉⵖⵜ ", "ᐃᓄᒃᑎᑐᑦ ", "ߒߞߏ ", "ꦧꦱꦗꦮ "])("a long text in %sstays whole", (words) => {
  const text = words.repeat(300);
  expect([withoutRareLetters(text), withFewRareLetters(text, 20)]).toEqual([text, text]);
});
