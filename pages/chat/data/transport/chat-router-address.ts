import { pageStorage } from "#/base/page-storage";
import type { TextStorage } from "#/base/persisted-cell";
import { generateUuid } from "#/base/uuid";
import { authorizedFetch } from "#/pages/client/authorized-fetch";
import { isWebChatHost } from "#/pages/client/bridge-rewriter";
import { backendEndpoints } from "#/pages/client/endpoints";

export interface ChatRouterOptions {
  /** Put in front of the whole address. */
  readonly proxyBaseUrl?: string;
  readonly fetch?: typeof authorizedFetch;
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
    const { fetch = authorizedFetch } = this.#options;
    const response = await fetch(url.href, { headers: { Accept: "application/json" } });
    if (!response.ok) throw new Error(`Pod allocator request failed: ${response.status}`);
    return ((await response.json()) as { data: string }).data;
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
