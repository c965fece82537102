import { deepEqual } from "./equality";

const mostValues = 100;
const longestText = 200;

/**
 * Gives each value a key that it shares with equal ones, in whatever order their fields came. So one of thousands is found
 * without comparing it with each, and one of many megabytes without writing it out.
 */
export function contentKeys(): (value: unknown) => string {
  const known = new Map<string, unknown[]>();
  return (value) => {
    const outline = outlineOf(value);
    const alike = known.get(outline) ?? [];
    known.set(outline, alike);
    const place = alike.findIndex((each) => deepEqual(each, value));
    return `${place < 0 ? alike.push(value) - 1 : place} ${outline}`;
  };
}

/** How a value begins: that tells most apart. */
function outlineOf(value: unknown): string {
  const values = [value];
  const outline: (string | number)[] = [];
  for (let index = 0; index < Math.min(values.length, mostValues); index++) {
    const next = values[index];
    if (typeof next !== "object" || next === null) {
      outline.push(String(next).slice(0, longestText));
      continue;
    }
    const names = Object.keys(next);
    outline.push(names.length);
    if (names.length > mostValues) continue;
    for (const name of names.toSorted()) values.push(name, next[name as never]);
  }
  return outline.join("\n");
}
