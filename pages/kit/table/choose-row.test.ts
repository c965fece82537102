/*
 * Checks `chooseRow` with whole sequences of clicks and `rowAfterKey` with single keys, both on
 * six rows.
 */
import { expect, test } from "vitest";
import { chooseRow, type RowChoice, rowAfterKey } from "./choose-row";

const rows = ["a", "b", "c", "d", "e", "f"];

// Shift is written as ">", control as "+".
test.each([
  { clicks: "b d", chosen: "d" },
  { clicks: "d >b", chosen: "dbc" },
  { clicks: "b >e >c", chosen: "bc" },
  { clicks: "d >e >b >c", chosen: "cd" },
  { clicks: "b +d +f", chosen: "bdf" },
  { clicks: "b +e >f", chosen: "bef" },
  { clicks: "b +d +b >e", chosen: "de" },
  { clicks: "b +b", chosen: "" },
  { clicks: "b +b >d", chosen: "d" },
  { clicks: "b gone >d", chosen: "d" },
])("the clicks $clicks choose $chosen", ({ clicks, chosen }) => {
  // Each click starts from the result of the one before, anchor included. For "b >e >c": b becomes
  // the anchor, the range to e gives b to e, and since c is already chosen the range shrinks to b
  // and c.
  let choice: RowChoice = { chosen: [] };
  for (const click of clicks.split(" ")) {
    const keys = { range: click.startsWith(">"), toggle: click.startsWith("+") };
    choice = chooseRow(rows, choice, click.replace(/^[>+]/, ""), keys);
  }
  expect(choice.chosen.join("")).toBe(chosen);
});

test.each([
  [undefined, "ArrowDown", "a"],
  [undefined, "ArrowUp", "f"],
  ["b", "ArrowUp", "a"],
  ["a", "ArrowUp", "a"],
  ["b", "PageDown", "e"],
  ["e", "PageDown", "f"],
  ["b", "End", "f"],
  ["b", "toString", undefined],
])("from %s the key %s leads to %s", (active, key, next) => {
  // With a page of 3, PageDown leads from b to e, and from e it stops at f. "toString" must not be
  // found as an inherited property.
  expect(rowAfterKey(rows, active, key, 3)).toBe(next);
  expect(rowAfterKey([], active, key, 3)).toBeUndefined();
});
