// oxlint-disable no-restricted-imports -- the only ways to collect garbage on purpose
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { expect, test, vi } from "vitest";
import { WeakValueMap } from "./weak-value-map";

// Only a context made after the flag is set has a global `gc`, so this must come before the next
// line.
setFlagsFromString("--expose-gc");
const collectGarbage = runInNewContext("gc") as () => void;

test("forgets what nobody holds: values, and the entries of object keys", async () => {
  const map = new WeakValueMap<unknown, object>();
  const held = { name: "held" };
  map.set("kept", held).set("replaced", { name: "old" }).set("dropped", {});
  (() => map.set({}, held))();
  map.set("replaced", held);
  await vi.waitFor(() => {
    collectGarbage();
    // Four entries were made: "dropped" goes with its value and the last one with its key, though
    // its value is still held.
    expect(map.size).toBe(2);
  });
  expect([map.get("kept"), map.get("replaced"), map.has("dropped")]).toEqual([held, held, false]);
  expect([...map.values()]).toEqual([held, held]);
});
