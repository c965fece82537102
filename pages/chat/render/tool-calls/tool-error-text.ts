import { isRecord } from "#/base/is-record";

// Tools report failures in many shapes. This finds the text that tells a person most.

const errorKeys = ["errorText", "error", "errorMessage", "error_message", "exception", "failure", "errors"];
const messageKeys = ["message", "detail", "reason"];
const failedStatuses: readonly unknown[] = ["error", "failed", "failure"];
const deepest = 4;

/** The first error that the values tell of. A value that is a text is an error itself. */
export function resolveToolErrorText(...values: readonly unknown[]): string | undefined {
  return firstOf(values, (value) => wordsOf(value) ?? findError(value, 0, false));
}

function findError(value: unknown, depth: number, isError: boolean): string | undefined {
  // The depth also ends the search in a record that holds itself.
  if (depth > deepest) return undefined;
  const words = isError || value instanceof Error ? wordsOf(value) : undefined;
  if (words !== undefined) return words;
  const within = (inner: unknown, isInnerError: boolean) => findError(inner, depth + 1, isInnerError);
  if (Array.isArray(value)) return firstOf(value, (item) => within(item, isError));
  if (!isRecord(value)) return undefined;

  const named = firstOf(errorKeys, (key) => within(value[key], true));
  if (named !== undefined) return named;
  const told = isError ? firstOf(messageKeys, (key) => wordsOf(value[key])) : undefined;
  if (told !== undefined) return told;
  if (tellsOfFailure(value)) {
    return firstOf(["reason", "detail"], (key) => within(value[key], true)) ?? "Tool execution failed";
  }
  return firstOf(Object.values(value), (inner) => within(inner, false));
}

function tellsOfFailure({ status, success, ok, isSuccess }: Readonly<Record<string, unknown>>): boolean {
  const hasFailedStatus = typeof status === "string" && failedStatuses.includes(status.toLowerCase());
  return hasFailedStatus || [success, ok, isSuccess].includes(false);
}

function wordsOf(value: unknown): string | undefined {
  const text = value instanceof Error ? value.message : value;
  return (typeof text === "string" && text.trim()) || undefined;
}

function firstOf<Item>(items: readonly Item[], find: (item: Item) => string | undefined): string | undefined {
  for (const item of items) {
    const found = find(item);
    if (found !== undefined) return found;
  }
  return undefined;
}
