import { shownLine } from "#/base/foreign-text/shown-line";

/** A value as one text: a text as it is, anything else as JSON. */
export function valueText(value: unknown): string {
  if (typeof value === "string") return value;
  return value == null ? "" : (JSON.stringify(value, null, 2) ?? "");
}

/** As much of it as one line can show. */
export function lineText(value: unknown): string {
  return shownLine(valueText(value));
}
