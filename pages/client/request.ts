import { fieldsOf, type Reader, textOf } from "#/base/read-fields";
import { retry } from "#/base/retry";
import { chunksOf, FileTooLongError } from "#/base/saved-media/transfer";
import { SilenceLimit } from "#/base/silence-limit";
import { authorizedFetch } from "./authorized-fetch";
import { ConnectionError } from "./connection-error";
import { parseErrorPayload } from "./error-payload";
import { RequestError, UnreadableAnswerError } from "./request-error";

/** An answer that has arrived as a whole. */
export interface Answer {
  readonly status: number;
  readonly statusText: string;
  readonly text: string;
}

export interface RequestOptions extends RequestInit {
  /** Changes nothing at the service, so that it can be given up and sent again. By default GET and HEAD are so. */
  readonly onlyReads?: boolean;
  /** How often to send what only reads, in all. */
  readonly tries?: number;
  /** By default the request goes out in the user's name; with `fetch` itself in nobody's. */
  readonly send?: typeof fetch;
  /** The error for an answer that is no success. */
  readonly toError?: (answer: Answer) => Error;
}

type Read<T> = (response: Response, limit: SilenceLimit | undefined) => Promise<T>;

/** How long a service may stay silent while it is read from. */
const patienceMs = 30_000;
const pauseMs = 1000;
/** Nobody explains a failure in more bytes. */
const longestRefusal = 100_000;

/** Answers as soon as the headers are there. For those who want them, or a body that is large or never ends. */
export function fetchSuccess(url: string | URL, options?: RequestOptions): Promise<Response> {
  return request(url, options, async (response) => response);
}

/** A stranger's answer may unfold to a thousand times what is sent: unless it has at most `longest` bytes, this fails. */
export function fetchAnswer(
  url: string | URL,
  { longest, ...options }: RequestOptions & { readonly longest?: number } = {},
): Promise<Answer> {
  return request(url, options, (response, limit) => receiveAnswer(response, limit, longest));
}

/** The JSON body of a successful answer, as its reader finds it. */
export async function fetchJson<T>(url: string | URL, read: Reader<T>, options?: RequestOptions): Promise<T> {
  return readAnswer(parseAnswer(await fetchAnswer(url, options)), read, withoutQuery(url));
}

/** For a change that answers nothing to look at, or nothing at all. It may still say that it has failed. */
export async function fetchDone(url: string | URL, options?: RequestOptions): Promise<void> {
  const answer = await fetchAnswer(url, options);
  if (/^\s*[<{]/.test(answer.text)) parseAnswer(answer);
}

/** The JSON of an answer, unless that says that it is no success. */
export function parseAnswer({ text, status }: Pick<Answer, "text" | "status">): unknown {
  let body: unknown;
  try {
    body = JSON.parse(text);
  } catch (error) {
    // The sign-in page of a network, for one, answers in the place of every service.
    throw new ConnectionError("Something else than the service has answered", { cause: error });
  }
  const { success, message } = fieldsOf(body);
  if (success === false) {
    const explanation = textOf(message);
    throw new RequestError(explanation ?? "Request failed", status, undefined, explanation);
  }
  return body;
}

/** What comes from a service goes no further than here unless it can be read. */
export function readAnswer<T>(body: unknown, read: Reader<T>, asked?: string): T {
  const found = read(body);
  if (found === undefined) throw new UnreadableAnswerError(asked);
  return found;
}

/** An address for the log: a query may hold what is nobody's business. */
export function withoutQuery(url: string | URL): string {
  return String(url).split(/[?#]/, 1)[0]!;
}

/**
 * What all services of the cloud are asked through. An answer that is no success fails with a `RequestError`, and none at
 * all with a `ConnectionError`.
 */
function request<T>(url: string | URL, options: RequestOptions = {}, read: Read<T>): Promise<T> {
  const { onlyReads = /^(get|head)$/i.test(options.method ?? "get"), tries = 2, ...rest } = options;
  if (!onlyReads) return requestOnce(url, rest, read);
  const attempt = async () => {
    const limit = new SilenceLimit(patienceMs);
    try {
      return await requestOnce(url, rest, read, limit);
    } finally {
      limit.dispose();
    }
  };
  return retry(attempt, { tries, pauseMs, retryable: mayPass, signal: options.signal ?? undefined });
}

async function requestOnce<T>(
  url: string | URL,
  { send = authorizedFetch, toError = toRequestError, signal, ...options }: RequestOptions,
  read: Read<T>,
  limit?: SilenceLimit,
): Promise<T> {
  const signals = [signal, limit?.signal].filter((each) => !!each);
  try {
    const body = asFile(options.body);
    const response = await send(url, { ...options, ...(body && { body }), signal: AbortSignal.any(signals) });
    // "Not modified" is said only to those who have asked for it.
    if (response.ok || response.status === 304) return await read(response, limit);
    const { status, statusText } = response;
    const text = await readText(response, limit, longestRefusal).catch(() => statusText);
    throw toError({ status, statusText, text });
  } catch (error) {
    if (limit?.signal.aborted) throw new ConnectionError("The service doesn't answer", { cause: error });
    // So browsers tell that there is no connection, or none any more.
    if (error instanceof TypeError) throw new ConnectionError(error.message, { cause: error });
    throw error;
  }
}

/** In letters. */
const longText = 500_000;

/** A long text holds the page up while it is handed over, and several times as long as a file with it. */
function asFile(body: RequestInit["body"]): RequestInit["body"] {
  if (typeof body !== "string" || body.length < longText) return body;
  return new Blob([body], { type: "text/plain;charset=UTF-8" }); // as it is for a text
}

async function receiveAnswer(
  response: Response,
  limit: SilenceLimit | undefined,
  longest: number | undefined,
): Promise<Answer> {
  const { status, statusText } = response;
  return { status, statusText, text: await readText(response, limit, longest) };
}

async function readText(
  response: Response,
  limit: SilenceLimit | undefined,
  longest = Infinity,
): Promise<string> {
  const decoder = new TextDecoder();
  let text = "";
  let size = 0;
  for await (const chunk of chunksOf(response)) {
    limit?.hear();
    size += chunk.length;
    if (size > longest) throw new FileTooLongError(`More than ${longest} bytes`);
    text += decoder.decode(chunk, { stream: true });
  }
  return text + decoder.decode();
}

function toRequestError({ status, text }: Answer): RequestError {
  return new RequestError(
    `Request failed with status ${status}: ${text}`,
    status,
    parseErrorPayload(text)?.code,
  );
}

/** Tells whether the same request may work later. */
export function mayPass(error: unknown): boolean {
  return error instanceof ConnectionError || (error instanceof RequestError && error.mayPass);
}
