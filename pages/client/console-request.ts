import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { authorizedFetch } from "./authorized-fetch";

/** A refusal or a failed answer of the console's services. @public */
export class ConsoleAPIError extends Error {
  override readonly name: string = "ConsoleAPIError";
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

interface Envelope {
  readonly success: unknown;
  readonly data: unknown;
  readonly message?: string;
}

/** Asks one of the console's services and takes the answer out of its envelope. */
export async function consoleRequest<T>(
  url: string,
  options?: RequestInit,
  createError: (message: string, status: number) => Error = (message, status) =>
    new ConsoleAPIError(message, status),
): Promise<T> {
  const response = await authorizedFetch(url, options);
  const text = await response.text();
  const body = tryParseJson(text);
  const envelope = isEnvelope(body) ? body : undefined;
  const fail = (message: string) => createError(message, response.status);

  if (!response.ok) {
    const reason = envelope ? envelope.message : text || response.statusText;
    throw fail(reason || `Request failed with status ${response.status}`);
  }
  if (body === undefined) throw fail("Empty response");
  if (!envelope) return body as T;
  if (envelope.success === false) throw fail(envelope.message || "Request failed");
  return envelope.data as T;
}

function isEnvelope(body: unknown): body is Envelope {
  return isRecord(body) && "success" in body && "data" in body;
}
