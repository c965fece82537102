/** A value as one text: a text as it is, anything else as JSON. */
export function valueText(value: unknown): string {
  if (typeof value === "string") return value;
  return value == null ? "" : (JSON.stringify(value, null, 2) ?? "");
}
