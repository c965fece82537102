import { nestsDeeper } from "#/base/json";

/** What a file has of these at most: indentation, names, colons and dashes count like words. */
const tokens = { field: 5, entry: 2, value: 5 };

/** A text counts more the longer it is: a file grows by it wherever it is repeated. */
export function weightOfText(value: unknown): number {
  return typeof value === "string" ? value.length / 100 : 0;
}

/** How much data says in a file, in words and signs. Stops to count beyond `most`. */
export function tokensIn(data: unknown, most = Infinity): number {
  let count = 0;
  const rest = [data];
  while (rest.length > 0 && count <= most) {
    const next = rest.pop();
    const inner = typeof next === "object" && next !== null ? Object.values(next) : [];
    count +=
      inner.length === 0
        ? tokens.value + weightOfText(next)
        : inner.length * tokens[Array.isArray(next) ? "entry" : "field"];
    for (const value of inner) rest.push(value);
  }
  return count;
}

/** Far deeper than anybody builds. A workflow that holds a thousand lists within each other can't be read again. */
const mostLevels = 100;

export function nestsTooDeep(data: unknown): boolean {
  return nestsDeeper(data, mostLevels);
}
