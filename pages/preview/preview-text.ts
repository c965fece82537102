/** Data of a payload as text. A text stays as it is. */
export function previewText(value: unknown, indentation = 0): string {
  if (typeof value === "string") return value;
  return value === undefined || value === null ? "" : JSON.stringify(value, null, indentation);
}
