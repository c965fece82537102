/*
 * Checks how a flat list of items and dividers is cut into sections, filtered by a query and
 * reordered.
 */
import { expect, test } from "vitest";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { orderFound, searchQuickPick } from "./quick-pick-search";

const heading = (label: string): QuickPickItem => ({ type: "divider", label });
const block = (label: string, description?: string): QuickPickItem => ({ type: "block", label, description });
/**
 * "Comment" stands before any heading, and "Empty" is a heading with nothing below it.
 */
const items = [
  block("Comment"),
  heading("LLM"),
  block("Ask", "Asks a model"),
  block("Sum up"),
  heading("Array"),
  block("Map"),
  heading("Empty"),
];

// Without a query even "Empty" stays, but a search for it finds nothing, since a section without
// items goes although its heading fits. "MODEL" finds "Ask" by its description.
test.each([
  ["", ["Comment", "LLM", "Ask", "Sum up", "Array", "Map", "Empty"]],
  [" llm ", ["LLM", "Ask", "Sum up"]],
  ["MODEL", ["LLM", "Ask"]],
  ["m", ["Comment", "LLM", "Ask", "Sum up", "Array", "Map"]],
  ["empty", []],
])("a search for %j keeps what fits, below its heading", (query, found) => {
  const shown = searchQuickPick(query, items).flatMap((section) =>
    [section.heading ?? [], section.items].flat(),
  );
  expect(shown.map(({ label }) => label)).toEqual(found);
});

test("of a package that was found elsewhere, the block that one has named comes first", () => {
  // The first section holds "Comment", which has no heading, so the one of "LLM" is second. "Ask"
  // doesn't fit but stays, behind "Sum up".
  const [, llm] = orderFound("sum", items.slice(0, 4));
  expect(llm!.items.map(({ label }) => label)).toEqual(["Sum up", "Ask"]);
});
