import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { fieldsOf, type Reader, textOf } from "#/base/read-fields";
import { fetchAnswer, readAnswer, type RequestOptions, withoutQuery } from "./request";
import { RequestError, UnreadableAnswerError } from "./request-error";

/** A refusal or a failed answer of the console's services. */
export class ConsoleAPIError extends RequestError {
  override readonly name: string = "ConsoleAPIError";

  constructor(message: string, status: number, explanation?: string) {
    super(message, status, undefined, explanation);
  }
}

/** Asks one of the console's services and takes the answer out of its envelope. */
export async function consoleRequest<T>(
  url: string,
  read: Reader<T>,
  options?: RequestOptions,
  createError = (...details: ConstructorParameters<typeof ConsoleAPIError>): Error =>
    new ConsoleAPIError(...details),
): Promise<T> {
  const answer = await fetchAnswer(url, {
    onlyReads: false, // some of these answers take long, and their pages offer to try again
    ...options,
    toError: ({ status, statusText, text }) => {
      const body = tryParseJson(text);
      const explanation = isEnvelope(body) ? explanationOf(body) : undefined;
      const reason = isEnvelope(body) ? explanation : text || statusText;
      return createError(reason || `Request failed with status ${status}`, status, explanation);
    },
  });
  const body = tryParseJson(answer.text);
  if (body === undefined) throw createError("Empty response", answer.status);
  if (fieldsOf(body).success === false) {
    const explanation = explanationOf(body);
    throw createError(explanation || "Request failed", answer.status, explanation);
  }
  // Some send the answer without an envelope, but never as a bare text.
  if (typeof body === "string") throw new UnreadableAnswerError(withoutQuery(url));
  return readAnswer(isEnvelope(body) ? body.data : body, read, withoutQuery(url));
}

function explanationOf(body: unknown): string | undefined {
  return textOf(fieldsOf(body).message);
}

function isEnvelope(body: unknown): body is { readonly data: unknown } {
  return isRecord(body) && "data" in body;
}
