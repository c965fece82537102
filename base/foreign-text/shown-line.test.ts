/*
 * Checks how a line is shortened by length, by drawing weight and by piled accents, while ordinary
 * descriptions pass unchanged.
 */
import { expect, test } from "vitest";
import { shownLine } from "./shown-line";

test("a file doesn't hide its kind behind a name without end", () => {
  expect(shownLine(`report.pdf${" ".repeat(1000)}.exe`)).toMatch(/^report\.pdf.*\.exe$/);
});

test("a letter has no more accents than a script needs", () => {
  const tall = `a${"\u0300".repeat(200)}`;
  // Each pile of 200 accents shrinks to 8, which leaves 9 + 2 + 9 letters.
  expect(shownLine(`${tall}b ${tall}`)).toHaveLength(20);
  expect(shownLine("မြွှေ့")).toBe("မြွှေ့");
});

test("of a name that changes its script with each letter one sees less than of a description in any", () => {
  // Without blanks, the 900 letters are one word of weight 27 each. Halving stops at 225, where
  // 6075 is below 10,000, so 236 remain with the "…" and the ending.
  expect(shownLine("ខཀꀀ".repeat(300)).length).toBeLessThan(400);
  for (const sentence of [
    "ఈ నైపుణ్యం చిత్రాలను మారుస్తుంది. ",
    "تكتب هذه المهارة الرسائل. ",
    "ทักษะนี้แปลเอกสารให้คุณ ",
  ]) {
    const description = sentence.repeat(20);
    expect(shownLine(description)).toBe(description);
  }
});
