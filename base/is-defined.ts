/** @public */
export function isDefined<T>(value: T | undefined): value is T {
  return value !== undefined;
}

/** @public */
export function isBoolean(value: unknown): value is boolean {
  return typeof value === "boolean";
}
