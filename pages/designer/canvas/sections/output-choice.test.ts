/*
 * Checks how a chosen output and a chosen result work on each other.
 */
import { expect, test } from "vitest";
import type { OutputHistoryEntry } from "#/pages/designer/core/run/node-run";
import { chooseOutput, chosenEntry, entriesWith, outputNames } from "./output-choice";

/**
 * Entry 3 holds b as an empty string: the key counts, not the value.
 */
const entries: readonly OutputHistoryEntry[] = [
  { id: "1", type: "output", values: { a: 0 } },
  { id: "2", type: "outputs", values: { a: 1, b: false } },
  { id: "3", type: "finished", values: { b: "" } },
];

test("each output is listed once, and with it the results that hold it", () => {
  expect(outputNames(entries)).toEqual(["a", "b"]);
  expect(entriesWith(entries, "b").map(({ id }) => id)).toEqual(["2", "3"]);
});

// Entry 1 lacks b, so that choice is dropped and 3, the newest with b, shows. An output in no
// entry falls back to the first entry.
test.each([
  [undefined, undefined, "3"],
  [undefined, "1", "1"],
  ["a", undefined, "2"],
  ["b", "1", "3"],
  ["b", "2", "2"],
  ["gone", undefined, "1"],
])("of the output %s with the result %s chosen before, %s shows", (handle, entryId, shown) => {
  expect(chosenEntry(entries, chooseOutput(entries, { handle: undefined, entryId }, handle))?.id).toBe(shown);
});
