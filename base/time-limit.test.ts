/*
 * Leaves a 30 ms limit reachable only through a combined signal, forces a garbage collection, and
 * races the abort against a 300 ms timer, so that a forgotten limit shows as "still running" and
 * not as a hanging test.
 */
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { expect, test } from "vitest";
import { timeLimit } from "./time-limit";

test("a time limit among other signals ends what has begun, however much memory is freed meanwhile", async () => {
  setFlagsFromString("--expose-gc");
  const collectGarbage = runInNewContext("gc") as () => void;
  const ended = new Promise<string>((resolve) => {
    const signal = AbortSignal.any([timeLimit(30)]);
    signal.addEventListener("abort", () => resolve("ended"));
  });
  const later = new Promise((resolve) => setTimeout(resolve, 300, "still running"));
  await new Promise(setImmediate); // what has just been made is kept until then
  collectGarbage();
  expect(await Promise.race([ended, later])).toBe("ended");
});
