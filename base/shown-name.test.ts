import { expect, test } from "vitest";
import { shownName } from "./shown-name";

test("a file doesn't hide its kind behind a name without end", () => {
  expect(shownName(`report.pdf${" ".repeat(1000)}.exe`)).toMatch(/^report\.pdf.*\.exe$/);
});
