import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { fetchAnswer, type RequestOptions } from "./request";
import { RequestError } from "./request-error";

/** A refusal or a failed answer of the console's services. */
export class ConsoleAPIError extends RequestError {
  override readonly name: string = "ConsoleAPIError";

  constructor(message: string, status: number, explanation?: string) {
    super(message, status, undefined, explanation);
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
  options?: RequestOptions,
  createError = (...details: ConstructorParameters<typeof ConsoleAPIError>): Error =>
    new ConsoleAPIError(...details),
): Promise<T> {
  const answer = await fetchAnswer(url, {
    onlyReads: false, // some of these answers take long, and their pages offer to try again
    ...options,
    toError: ({ status, statusText, text }) => {
      const body = tryParseJson(text);
      const explanation = isEnvelope(body) ? body.message : undefined;
      const reason = isEnvelope(body) ? explanation : text || statusText;
      return createError(reason || `Request failed with status ${status}`, status, explanation);
    },
  });
  const body = tryParseJson(answer.text);
  if (body === undefined) throw createError("Empty response", answer.status);
  if (!isEnvelope(body)) return body as T;
  if (body.success === false)
    throw createError(body.message || "Request failed", answer.status, body.message);
  return body.data as T;
}

function isEnvelope(body: unknown): body is Envelope {
  return isRecord(body) && "success" in body && "data" in body;
}
