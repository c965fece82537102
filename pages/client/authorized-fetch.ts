import { EventEmitter } from "#/base/event-emitter";
import { getBridgeUrlRewriter } from "./bridge-rewriter";

const tokenSlot = Symbol.for("%NZTKO-Fmuks%");

/** Tells when a service doesn't know, or no longer knows, who asks; and when the user has signed in again. */
export const sessionEvents = new EventEmitter<{ unauthorized: void; renewed: void }>();

/** A bearer token, where the program around the page supplies one. Otherwise the session's cookies sign in. */
function getAuthToken(): string | undefined {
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
  const target = getBridgeUrlRewriter()(url);
  const response = await fetch(target, {
    mode: "cors",
    cache: "no-store", // the browser would keep on the disk what only this user may know, keys and secrets among it
    ...options,
    headers,
    credentials: "include",
  });
  if (response.status === 401) sessionEvents.emit("unauthorized");
  return response;
}
