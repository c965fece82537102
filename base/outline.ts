const mostValues = 100;
const longestText = 200;

/**
 * A short text that equal data share, in whatever order their fields came; most other data has another one. So one of
 * thousands is found without comparing it with each.
 */
export function outlineOf(data: unknown): string {
  const values = [data];
  const outline: (string | number)[] = [];
  for (let index = 0; index < Math.min(values.length, mostValues); index++) {
    const value = values[index];
    if (typeof value !== "object" || value === null) {
      outline.push(String(value).slice(0, longestText));
      continue;
    }
    const names = Object.keys(value);
    outline.push(names.length);
    if (names.length > mostValues) continue;
    for (const name of names.toSorted()) values.push(name, value[name as never]);
  }
  return outline.join("\n");
}
