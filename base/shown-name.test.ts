/*
 * Checks that names from outside are cut short enough to draw, while ordinary descriptions stay
 * whole.
 */
import { expect, test } from "vitest";
import { shownName } from "./shown-name";

test("a file doesn't hide its kind behind a name without end", () => {
  // The name has 1014 characters, more than is shown whole, so its last ten, with ".exe", follow
  // the ellipsis.
  expect(shownName(`report.pdf${" ".repeat(1000)}.exe`)).toMatch(/^report\.pdf.*\.exe$/);
});

test("of a name in letters for which there may be no font one sees the beginning", () => {
  expect(shownName("ߒߞߏ ᚠ ꀀ ".repeat(100)).length).toBeLessThan(100);
  expect(shownName("ชา และกาแฟ")).toBe("ชา และกาแฟ");
});

test("of a name that changes its script with each letter one sees less than of a description in any", () => {
  expect(shownName("ខཀꀀ".repeat(300)).length).toBeLessThan(400);
  for (const sentence of [
    "ఈ నైపుణ్యం చిత్రాలను మారుస్తుంది. ",
    "تكتب هذه المهارة الرسائل. ",
    "ทักษะนี้แปลเอกสารให้คุณ ",
  ]) {
    const description = sentence.repeat(20);
    expect(shownName(description)).toBe(description);
  }
});
