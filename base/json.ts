/** The parsed value, or nothing when the text is not JSON. */
export function tryParseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** JSON text, indented by two spaces unless `pretty` is false, or nothing when the value can't be written as JSON. */
export function tryStringifyJson(value: unknown, pretty = true, logFailure = false): string | undefined {
  try {
    // The library's types hide that a function or an absent value gives no text.
    return JSON.stringify(value, undefined, pretty ? 2 : undefined) as string | undefined;
  } catch (error) {
    if (logFailure) console.error("[json] a value could not be written", error);
    return undefined;
  }
}

/** More than anybody reads, and a moment's work. */
const longestIndented = 20_000_000;

/** JSON for people: indented by two spaces, as far as that is no burden. */
export function indentedJson(value: unknown): string {
  return JSON.stringify(value, undefined, isLongWhenIndented(value, longestIndented) ? undefined : 2);
}

/**
 * Tells whether data takes more letters than so many when each value has a line of its own, indented by its depth. To write
 * what is nested a thousand times takes a million letters.
 */
export function isLongWhenIndented(data: unknown, most: number): boolean {
  const rest = [data];
  const indents = [0];
  for (let length = 0; rest.length > 0;) {
    const value = rest.pop();
    const indent = indents.pop()!;
    length += indent + (typeof value === "string" ? value.length : 1);
    if (length > most) return true;
    if (typeof value !== "object" || value === null) continue;
    const isList = Array.isArray(value);
    // Half a million entries one by one: lists of them all take three times as long.
    for (const name in value) {
      if (!isList) length += name.length;
      rest.push(value[name as never]);
      indents.push(indent + 2);
    }
  }
  return false;
}

/** Tells whether data has more levels than so many, of lists and records within each other. */
export function nestsDeeper(data: unknown, levels: number): boolean {
  if (typeof data !== "object" || data === null) return false;
  return levels === 0 || Object.values(data).some((inner) => nestsDeeper(inner, levels - 1));
}
