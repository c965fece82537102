/*
 * Checks that JSON is indented by two blanks a level, but falls back to one line for deep nesting.
 * One parsed list fills all 100 places, and it is written out anew for each.
 */
import { expect, test } from "vitest";
import { indentedJson } from "./json";

test("JSON for people is indented, unless it nests so deep that one would wait for it", () => {
  const deepList = JSON.parse("[".repeat(2000) + "]".repeat(2000)) as unknown;
  const many = Array.from({ length: 100 }, () => deepList); // 400,000 letters in a line, and 400 million indented
  expect(indentedJson(many)).toBe(JSON.stringify(many));
  expect(indentedJson({ a: [1] })).toBe('{\n  "a": [\n    1\n  ]\n}');
});
