/*
 * Feeds each map into the next call: "c" replaces "a" and inherits its key 1, so "a" gets 3 when
 * it comes back, not 1.
 */
import { expect, test } from "vitest";
import { keepKeys } from "./keep-keys";

test("a row keeps its key under a new name and in a new place, and no other ever gets it meanwhile", () => {
  const steps = [
    [
      ["a", "b"],
      [1, 2],
    ],
    [
      ["b", "c"],
      [2, 1],
    ],
    [
      ["b", "c", "a"],
      [2, 1, 3],
    ],
    [["a"], [3]],
  ] as const;
  let keys: ReadonlyMap<string, number> = new Map();
  for (const [names, expected] of steps) {
    keys = keepKeys(keys, names);
    expect([...keys.values()]).toEqual(expected);
  }
});
