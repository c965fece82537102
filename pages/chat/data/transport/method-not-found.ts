import { errorMessageOf } from "#/base/error-message";

/** The service is older than what was asked of it. */
export function isMethodNotFoundError(error: unknown): boolean {
  return /Method not found|-32601/.test(errorMessageOf(error));
}
