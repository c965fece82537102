/** Takes an answer as it comes. To be replaced by the reader of its record, wherever it still stands. */
export function unread<T>(value: unknown): T {
  return value as T;
}
