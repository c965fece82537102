/*
 * Checks where names are cut, one read from the left and two from the right.
 */
import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { FileName } from "./file-name";

test.each([
  ["Sales of August -05.csv", "-05.csv"],
  ["\u05D3\u05D5\u05D7 \u05DE\u05DB\u05D9\u05E8\u05D5\u05EA.pdf", ".pdf"],
  ["\u062A\u0642\u0631\u064A\u0631 2026.xlsx", ".xlsx"],
])("where there is little room, %s keeps its end and the order of its letters", (name, end) => {
  const { container } = render(<FileName name={name} />);
  // The whole name is not `aria-hidden`, so this picks out just the start and the ending.
  const parts = Array.from(container.querySelectorAll("[aria-hidden]"), ({ textContent }) => textContent);
  expect(parts).toEqual([name.slice(0, -end.length), end]);
});
