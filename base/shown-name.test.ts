import { expect, test } from "vitest";
import { shownName } from "./shown-name";

test("a file doesn't hide its kind behind a name without end", () => {
  expect(shownName(`report.pdf${" ".repeat(1000)}.exe`)).toMatch(/^report\.pdf.*\.exe$/);
});

test("of a name in letters for which there may be no font one sees the beginning", () => {
  expect(shownName("ߒߞߏ ᚠ ꀀ ".repeat(100)).length).toBeLessThan(100);
  expect(shownName("ชา และกาแฟ")).toBe("ชา และกาแฟ");
});
