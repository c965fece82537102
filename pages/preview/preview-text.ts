import { isLongWhenIndented, tryStringifyJson } from "#/base/json";

/** Longer data stands in one line: blanks are most of what is nested thousands of times. */
const longestIndented = 1_000_000;

/** Data of a payload as text. A text stays as it is. */
export function previewText(value: unknown, isIndented = false): string {
  if (typeof value === "string") return value;
  if (value === undefined || value === null) return "";
  // What is nested without measure can't be written at all.
  return tryStringifyJson(value, isIndented && !isLongWhenIndented(value, longestIndented)) ?? "…";
}
