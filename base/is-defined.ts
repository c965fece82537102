/**
 * Narrows a type by ruling out undefined alone: null, 0 and an empty text still pass.
 */
export function isDefined<T>(value: T | undefined): value is T {
  return value !== undefined;
}
