import { pageStorage } from "#/base/page-storage";
import type { TextStorage } from "#/base/persisted-cell";
import { needed, recordReader, textOf } from "#/base/read-fields";
import { generateUuid } from "#/base/uuid";
import { isWebChatHost } from "#/pages/client/bridge-rewriter";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";

export interface ChatRouterOptions {
  /** Put in front of the whole address. */
  readonly proxyBaseUrl?: string;
  readonly fetch?: typeof fetch;
  readonly storage?: TextStorage;
}

/**
 * Finds the address for each connection to the chat service: the part of the service that serves the user now, and the
 * page's own session, which outlives connections and reloads.
 */
export class ChatRouterAddress {
  readonly #userId: string;
  readonly #options: ChatRouterOptions;
  #sessionId: string | undefined;

  constructor(userId: string, options: ChatRouterOptions = {}) {
    this.#userId = userId;
    this.#options = options;
  }

  readonly resolve = async (): Promise<string> => {
    if (!this.#userId) throw new Error("requestId is empty");
    const sessionId = this.#findSessionId();
    const url = new URL(backendEndpoints.chatRouterWsURL);
    url.searchParams.set("pod", await this.#fetchPodId());
    url.searchParams.set("sessionId", sessionId);
    if (isWebChatHost() && backendEndpoints.bridgeHostname) {
      url.searchParams.set("x_zavik_target", url.host);
      url.hostname = backendEndpoints.bridgeHostname;
    }
    return `${this.#options.proxyBaseUrl ?? ""}${url.href}`;
  };

  async #fetchPodId(): Promise<string> {
    const url = new URL(backendEndpoints.podAllocatorURL);
    url.searchParams.set("request_id", this.#userId);
    const { data } = await fetchJson(url, recordReader({ data: needed(textOf) }), {
      headers: { Accept: "application/json" },
      tries: 1, // the connection itself begins again, with growing pauses
      send: this.#options.fetch,
      toError: ({ status }) => new RequestError(`Pod allocator request failed: ${status}`, status),
    });
    return data;
  }

  #findSessionId(): string {
    if (this.#sessionId) return this.#sessionId;
    const { storage = pageStorage("sessionStorage") } = this.#options;
    const key = `zavik-chat-router-session-id:${this.#userId}`;
    this.#sessionId = storage?.getItem(key) || generateUuid();
    try {
      storage?.setItem(key, this.#sessionId);
    } catch {
      // A reload gets another session, that is all.
    }
    return this.#sessionId;
  }
}
