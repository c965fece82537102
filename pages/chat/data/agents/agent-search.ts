/*
 * Turns typed text into a paged list of agents found by the search service. Each change of text
 * restarts a timer, and when it runs out the list is reloaded; blank text empties the list at once
 * and tells the owner. The list asks for pages through a function that reads the current text and
 * language, so `retry` needs no arguments.
 */
import { cell, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { PagedList } from "#/base/paged-list";
import { either, entriesReader, numberOf, recordReader, textOf } from "#/base/read-fields";
import type { Language } from "#/contracts/chat-data/fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { readAgent } from "#/pages/client/records/agent";
import { fetchJson } from "#/pages/client/request";
import { type ChatAgent, toChatAgent } from "../transport/chat-agent";

export const AGENT_PAGE_SIZE = 20;
const AGENT_SEARCH_DEBOUNCE_MS = 300;

/** Searches the marketplace's agents while the user types. */
export class AgentSearch implements Disposable {
  readonly $: { readonly searchText$: Readable<string> };
  readonly results: PagedList<string, ChatAgent>;

  readonly #text$ = cell("");
  readonly #onCleared: (() => void) | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(lang$: Readable<Language>, onCleared?: () => void) {
    this.$ = { searchText$: this.#text$ };
    this.#onCleared = onCleared;
    this.results = new PagedList({
      fetchPage: (next, signal) => searchAgents(this.#text$.peek().trim(), lang$.peek(), next, signal),
      keyOf: ({ agentId }) => agentId,
    });
  }

  setSearchText(text: string): void {
    this.#text$.set(text);
    clearTimeout(this.#timer);
    if (text.trim()) {
      // Typing "a", "ab", "abc" with less than 300 ms between them leads to one search, for "abc".
      this.#timer = setTimeout(() => this.retry(), AGENT_SEARCH_DEBOUNCE_MS);
    } else {
      this.results.clear();
      this.#onCleared?.();
    }
  }

  /** Searches for the same text again. */
  retry(): void {
    if (this.#text$.peek().trim()) void this.results.reload();
  }

  dispose(): void {
    // A pending timer would otherwise reload a disposed list.
    clearTimeout(this.#timer);
    this.results.dispose();
  }
}

const readAgentPage = recordReader({
  data: entriesReader(readAgent),
  /** Where the next page begins; absent on the last one. */
  next: either(textOf, numberOf),
});

async function searchAgents(q: string, lang: Language, next: string | undefined, signal: AbortSignal) {
  // The spread adds `next` just when there is one, so the first page is asked for without it.
  const query = new URLSearchParams({ q, size: String(AGENT_PAGE_SIZE), ...(next && { next }), lang });
  const page = await fetchJson(`${backendEndpoints.searchURL}/v1/agents?${query}`, readAgentPage, {
    signal,
  });
  // `next` may come as a number and is handed on as text; 0 or an empty string ends the list.
  return {
    items: page.data.map((record) => toChatAgent(record)),
    next: page.next ? String(page.next) : undefined,
  };
}
