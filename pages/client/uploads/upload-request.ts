import { errorMessageOf } from "#/base/error-message";
import { tryParseJson } from "#/base/json";
import { fieldsOf, textOf } from "#/base/read-fields";
import { type Sleep, sleep as realSleep } from "#/base/sleep";
import { authorizedFetch } from "../authorized-fetch";
import { backendEndpoints } from "../endpoints";
import { detectPaymentRequired } from "../payment-required";

/** The upload service or its store has refused a request, or gave no answer that makes sense. */
export class UploadRequestError extends Error {
  override readonly name = "UploadRequestError";

  constructor(
    message: string,
    readonly status?: number,
    readonly code?: string,
  ) {
    super(message);
  }
}

/** Asks the upload service for one of its actions, and answers the data of its reply. */
export async function requestUpload<Data>(
  action: string,
  input: object,
  signal: AbortSignal | undefined,
): Promise<Data> {
  const response = await authorizedFetch(`${backendEndpoints.merixApiURL}/v1/file-upload/action/${action}`, {
    method: "POST",
    body: JSON.stringify(input),
    signal,
  });
  const body = tryParseJson(await response.text());
  const { success, message, code, data } = fieldsOf(body);
  const fail = (otherwise: string) => {
    const text = typeof message === "string" && message ? message : otherwise;
    return new UploadRequestError(text, response.status, textOf(code));
  };
  if (!response.ok) throw fail(`Upload request failed with status ${response.status}`);
  if (success === false) throw fail("Upload request failed");
  if (!data) throw fail("Upload request returned non-JSON or empty body");
  return data as Data;
}

export function uploadErrorMessage(error: unknown): string {
  return errorMessageOf(error) || "Upload request failed";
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
    const { status } = error;
    if (detectPaymentRequired(error)) return false;
    return status === undefined || [408, 425, 429].includes(status) || (status >= 500 && status < 600);
  }
  // The platform's error for a request that got no answer.
  if (error instanceof TypeError) return true;
  return /network|timeout|failed to fetch|load failed/i.test(uploadErrorMessage(error));
}
