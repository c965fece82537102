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
