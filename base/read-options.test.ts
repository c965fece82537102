/*
 * Runs each value through the number, text and display readers side by side, since they part ways
 * on the odd ones, then checks versions and error messages.
 */
import { expect, test } from "vitest";
import { errorMessageOf } from "./error-message";
import { parseNumberOption, parseTextOption, parseVersionOption, toText } from "./read-options";

/**
 * It holds itself, so JSON can't write it and `toText` falls back to what `String` gives.
 */
const cycle: Record<string, unknown> = {};
cycle["self"] = cycle;
const none = "none";

// `Number` would turn [7] into 7, but the type check refuses lists before that. The empty text and
// null do count as 0.
test.each([
  { value: 5, number: 5, text: "5", shown: "5" },
  { value: Number.NaN, number: none, text: "null", shown: "null" },
  { value: " 12.5 ", number: 12.5, text: " 12.5 ", shown: " 12.5 " },
  { value: "", number: 0, text: "", shown: "" },
  { value: "12px", number: none, text: "12px", shown: "12px" },
  { value: true, number: 1, text: "true", shown: "true" },
  { value: null, number: 0, text: "", shown: "" },
  { value: undefined, number: none, text: none, shown: "" },
  { value: [7], number: none, text: "[7]", shown: "[7]" },
  { value: cycle, number: none, text: none, shown: "[object Object]" },
  { value: 5n, number: none, text: none, shown: "5" },
])("reads $value", ({ value, number, text, shown }) => {
  expect(parseNumberOption(value).unwrapOr(none)).toBe(number);
  expect(parseTextOption(value).unwrapOr(none)).toBe(text);
  expect(toText(value)).toBe(shown);
});

// Without the `m` flag `$` matches only at the very end, so a trailing line break fails.
test("only plain versions are versions", () => {
  const versions = ["1.2.3", "v1.2.3", "1.2", "1.2.3-beta", "1.2.3\n"].map(
    (text) => parseVersionOption(text).isSome,
  );
  expect(versions).toEqual([true, false, false, false, false]);
});

// An object without a prototype has no text form at all.
test.each([
  [new Error("broken"), "broken"],
  [{ message: 5 }, "[object Object]"],
  ["plain", "plain"],
  ["", "Runtime Error"],
  [Object.create(null), "Runtime Error"],
  [undefined, "undefined"],
])("the message of %o is %s", (failure, message) => {
  expect(errorMessageOf(failure)).toBe(message);
});
