import { plainText } from "./read-options";

/** What to show or log of a failure of any kind. */
export function errorMessageOf(value: unknown): string {
  const message = (value as { message?: unknown } | undefined | null)?.message;
  return typeof message === "string" ? message : plainText(value) || "Runtime Error";
}
