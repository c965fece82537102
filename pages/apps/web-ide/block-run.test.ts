/*
 * Follows one run by identity: renaming moves the same object to the new name, while a name that
 * was left or forgotten gets a fresh one.
 */
import { expect, test } from "vitest";
import { BlockRuns } from "./block-run";

test("a subflow keeps its runs under another name, and the next one of its former name has none", () => {
  const runs = new BlockRuns();
  const run = runs.of("project", "tea");
  runs.rename("project", "tea", "coffee");
  expect(runs.of("project", "coffee")).toBe(run);
  expect(runs.of("project", "tea")).not.toBe(run);
  runs.forget("project", "coffee");
  expect(runs.of("project", "coffee")).not.toBe(run);
});
