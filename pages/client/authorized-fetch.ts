import { getBridgeUrlRewriter } from "./bridge-rewriter";

const tokenSlot = Symbol.for("%NZTKO-Fmuks%");

/** A bearer token, where the program around the page supplies one. Otherwise the session's cookies sign in. @public */
export function getAuthToken(): string | undefined {
  return (globalThis as { [tokenSlot]?: string })[tokenSlot];
}

/** Sends a request as the signed-in user. Fails only when there is no answer; the status is the caller's to read. */
export async function authorizedFetch(
  url: string | URL | Request,
  options: RequestInit = {},
): Promise<Response> {
  const headers = new Headers(options.headers);
  const token = getAuthToken();
  if (token && !headers.has("Authorization")) headers.set("Authorization", `Bearer ${token}`);
  if (!headers.has("Content-Type") && /^(put|post)$/i.test(options.method ?? "")) {
    headers.set("Content-Type", "application/json");
  }
  return fetch(getBridgeUrlRewriter()(url), { mode: "cors", ...options, headers, credentials: "include" });
}

/** A service has answered that it failed, or refused what it was asked. */
export class RequestError extends Error {
  readonly status: number;

  constructor(status: number, text: string) {
    super(`Request failed with status ${status}: ${text}`);
    this.status = status;
  }
}

/** A successful answer; any other status fails with the status and the body. @public */
export async function fetchSuccess(url: string | URL | Request, options?: RequestInit): Promise<Response> {
  const response = await authorizedFetch(url, options);
  if (response.ok) return response;
  throw new RequestError(response.status, await response.text().catch(() => response.statusText));
}

/** The JSON body of a successful answer. */
export async function fetchJson<T = unknown>(url: string | URL | Request, options?: RequestInit): Promise<T> {
  return (await (await fetchSuccess(url, options)).json()) as T;
}
