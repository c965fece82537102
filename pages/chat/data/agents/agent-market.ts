/*
 * Holds the public agents as a paged list, two searches over the marketplace and the detail of one
 * agent. Nothing is loaded at construction: the list is fetched when it is first shown or waited
 * for, and again when the language changes after that. Edits are carried into the loaded lists, so
 * that they agree without a full reload. The detail has its own request, which looks for the agent
 * in up to three places. The bag owns the lists, searches, request and language subscription, and
 * `dispose` ends them together.
 */
import { answeredLength } from "#/base/answers";
import { cell, type Readable } from "#/base/cell";
import { LatestRequest } from "#/base/latest-request";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { PagedList } from "#/base/paged-list";
import { sleep } from "#/base/sleep";
import type { Language } from "#/contracts/chat-data/fields";
import type { ChatAgent } from "../transport/chat-agent";
import type { ChatBackend } from "../transport/chat-backend";
import { AGENT_PAGE_SIZE, AgentSearch } from "./agent-search";

const PUBLIC_LOAD_TIMEOUT_MS = 30_000;

export type AgentDetail =
  | { readonly kind: "none" }
  | { readonly kind: "loading" | "failed"; readonly agentId: string; readonly error?: unknown }
  | { readonly kind: "ready"; readonly agentId: string; readonly agent: ChatAgent };

interface AgentMarketOptions {
  readonly backend: ChatBackend;
  readonly lang$: Readable<Language>;
}

/** The agents that others have published: to browse, to search, and to look at one by one. */
export class AgentMarket implements Disposable {
  readonly $: { readonly detail$: Readable<AgentDetail> };
  readonly publicAgents: PagedList<string, ChatAgent, number>;
  readonly favoriteSearch: AgentSearch;
  readonly exploreSearch: AgentSearch;

  readonly #backend: ChatBackend;
  readonly #detail$ = cell<AgentDetail>({ kind: "none" });
  readonly #detailRequests: LatestRequest;
  readonly #bag = new DisposableBag();

  constructor({ backend, lang$ }: AgentMarketOptions) {
    this.#backend = backend;
    this.$ = { detail$: this.#detail$ };
    this.#detailRequests = this.#bag.add(new LatestRequest());
    this.publicAgents = this.#bag.add(
      new PagedList({
        fetchPage: async (skip = 0) => {
          const page = { lang: lang$.peek(), limit: AGENT_PAGE_SIZE, skip };
          const items = await backend.listPublicChatAgents(page);
          const count = answeredLength(items);
          // A short page is the last one. With 20 agents at `skip` 0 the next page starts at 20; 7
          // more there end the list.
          return { items, next: count < AGENT_PAGE_SIZE ? undefined : skip + count };
        },
        keyOf: ({ agentId }) => agentId,
      }),
    );
    this.favoriteSearch = this.#bag.add(new AgentSearch(lang$));
    this.exploreSearch = this.#bag.add(new AgentSearch(lang$, () => this.showPublicAgents()));
    this.#bag.add(
      lang$.subscribe(() => {
        // An untouched list needs no reload, since `fetchPage` reads the language when it runs.
        if (!this.#isUntouched) void this.publicAgents.reload();
        this.searchAgain();
      }),
    );
  }

  /** Loads the public agents when they are first looked at. */
  showPublicAgents(): void {
    if (this.#isUntouched) void this.publicAgents.reload();
  }

  /** Ends when there are public agents to show; fails when they don't come. */
  async waitForPublicLoaded(): Promise<void> {
    if (!this.#isUntouched) return;
    const waiting = new AbortController();
    // `reload` isn't stopped when the time is up; the race just ends the wait. Which side won is
    // then read from the list's state, where `loading` means the timeout.
    await Promise.race([this.publicAgents.reload(), sleep(PUBLIC_LOAD_TIMEOUT_MS, waiting.signal)]);
    waiting.abort();
    const state = this.publicAgents.$.state$.peek();
    if (state.kind === "loading") throw new Error("Timed out waiting for public agents to load");
    if (state.kind === "failed") throw state.error;
  }

  searchAgain(): void {
    this.favoriteSearch.retry();
    this.exploreSearch.retry();
  }

  /** Changes an agent wherever it is listed. */
  change(agentId: string, changes: Partial<ChatAgent>): void {
    for (const { items } of this.#lists) {
      const agent = items.peek(agentId);
      // A new object takes the old one's place under the same key; an agent that a list doesn't
      // hold isn't added to it.
      if (agent) items.set(agentId, { ...agent, ...changes });
    }
  }

  /** Takes an agent out of the lists of public ones. */
  remove(agentId: string): void {
    this.publicAgents.items.delete(agentId);
    this.exploreSearch.results.items.delete(agentId);
    // This search is run anew instead of edited; without a search text nothing happens.
    this.favoriteSearch.retry();
  }

  /** Shows an agent that may not be in any list. */
  async showDetail(agentId: string): Promise<void> {
    this.#detail$.set({ kind: "loading", agentId });
    try {
      await this.#detailRequests.run(
        () => this.#fetchAgent(agentId),
        (agent) => this.#detail$.set({ kind: "ready", agentId, agent }),
      );
    } catch (error) {
      this.#detail$.set({ kind: "failed", agentId, error });
    }
  }

  clearDetail(): void {
    // The running request is cancelled too, as its answer would otherwise set the detail to
    // `ready` again.
    this.#detailRequests.cancel();
    this.#detail$.set({ kind: "none" });
  }

  dispose(): void {
    this.#bag.dispose();
  }

  get #lists() {
    return [this.publicAgents, this.favoriteSearch.results, this.exploreSearch.results];
  }

  get #isUntouched(): boolean {
    const { items, $ } = this.publicAgents;
    // A failed or empty load leaves no items, so it counts as untouched and the next look tries
    // again.
    return items.size === 0 && !$.state$.peek().kind.startsWith("loading");
  }

  /** An agent may be the user's, an official one or another user's: the most likely is asked for first. */
  async #fetchAgent(agentId: string): Promise<ChatAgent> {
    const own = () => this.#backend.getChatAgent(agentId);
    const official = () => this.#backend.getZavikChatAgent(agentId);
    const others = () => this.#backend.getPublicChatAgent(agentId);
    const isListed = [this.publicAgents, this.exploreSearch.results].some(({ items }) => items.peek(agentId));
    const isOfficial = this.favoriteSearch.results.items.peek(agentId)?.isOfficial;
    const [first, second, third] = isListed
      ? [others, own, official]
      : isOfficial
        ? [official, own, others]
        : [own, official, others];
    // Each later lookup is sent just when the one before it fails, for whatever reason, and the
    // last error is the one that reaches `showDetail`. An agent in the public list is asked for as
    // another user's first, then as the user's own, then as an official one.
    return first().catch(second).catch(third);
  }
}
