import { errorMessageOf } from "#/base/error-message";
import { tryParseJson } from "#/base/json";
import { fieldsOf, type Reader, textOf } from "#/base/read-fields";
import { type Sleep, sleep as realSleep } from "#/base/sleep";
import { ConnectionError } from "../connection-error";
import { backendEndpoints } from "../endpoints";
import { detectPaymentRequired } from "../payment-required";
import { type Answer, fetchAnswer } from "../request";
import { RequestError } from "../request-error";

/** The upload service or its store has refused a request, or gave no answer that makes sense. */
export class UploadRequestError extends RequestError {
  override readonly name = "UploadRequestError";
}

interface UploadRequest {
  /** Without one the request only asks. */
  readonly input?: object;
  readonly signal: AbortSignal | undefined;
}

/** Asks the upload service for something, and answers the data of its reply. */
export async function requestUpload<Data>(
  path: string,
  read: Reader<Data>,
  { input, signal }: UploadRequest,
): Promise<Data> {
  const answer = await fetchAnswer(`${backendEndpoints.merixApiURL}/v1/file-upload/${path}`, {
    ...(input && { method: "POST", body: JSON.stringify(input) }),
    signal,
    toError: (refusal) => toUploadError(refusal, `Upload request failed with status ${refusal.status}`),
  });
  const { success, data } = fieldsOf(tryParseJson(answer.text));
  if (success === false) throw toUploadError(answer, "Upload request failed");
  const found = read(data);
  if (found === undefined) throw toUploadError(answer, "Upload request returned non-JSON or empty body");
  return found;
}

/** `otherwise` is said where the service says nothing. */
function toUploadError({ status, text }: Answer, otherwise: string): UploadRequestError {
  const { message, code } = fieldsOf(tryParseJson(text));
  const explanation = textOf(message);
  return new UploadRequestError(explanation || otherwise, status, textOf(code), explanation);
}

export type UploadPatience = ReturnType<typeof uploadPatience>;

/** How to go on after a failure that may pass. */
export function uploadPatience(signal: AbortSignal | undefined, sleep: Sleep = sleepUnevenly) {
  return { pauseMs: 600, maxPauseMs: 5000, retryable: isRetryableUploadError, signal, sleep };
}

/** Requests that have failed together don't come back together. */
const sleepUnevenly: Sleep = (ms, signal) => realSleep(ms + Math.random() * 250, signal);

/** Tells whether the same request may work a moment later. */
function isRetryableUploadError(error: unknown): boolean {
  if (error instanceof DOMException && error.name === "AbortError") return false;
  if (error instanceof UploadRequestError) {
    return !detectPaymentRequired(error) && (error.status === undefined || error.mayPass);
  }
  if (error instanceof ConnectionError) return true;
  return /network|timeout|failed to fetch|load failed/i.test(errorMessageOf(error));
}
