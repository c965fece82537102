/**
 * A request failed through the connection or its deadline: the service refused nothing, and may have done all that it
 * was asked.
 */
export class ConnectionError extends Error {
  override readonly name = "ConnectionError";
}
