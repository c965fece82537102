import { derive, type Readable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { isDefined } from "#/base/is-defined";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { PagedListState } from "#/base/paged-list";
import type { ReadableMap } from "#/base/reactive-map";
import { generateUuid } from "#/base/uuid";
import type { Language } from "#/contracts/chat-data/fields";
import { type AgentProposal, type ChatAgent, lastOrder } from "../transport/chat-agent";
import type { ChatBackend } from "../transport/chat-backend";
import { AgentEdits, agentTextFields } from "./agent-edits";
import { AgentMarket } from "./agent-market";
import { type AgentCaches, CustomAgents } from "./custom-agents";

interface ChatAgentsStoreOptions {
  readonly userId: string;
  /** The user's name, which their agents bear. */
  readonly author: string;
  readonly backend: ChatBackend;
  readonly lang$: Readable<Language>;
  readonly caches?: AgentCaches;
}

/** The agents that a user can talk with: their own ones, and the marketplace's. */
export class ChatAgentsStore implements Disposable {
  readonly $: {
    readonly customAgents: ReadableMap<string, ChatAgent>;
    /** How it goes with the list of the user's agents. */
    readonly customAgentsState$: Readable<PagedListState>;
    /** Newest first. */
    readonly customAgentList$: Readable<readonly ChatAgent[]>;
    readonly pinAgents$: Readable<ReadonlySet<string>>;
    /** In the order of pinning. */
    readonly pinAgentList$: Readable<readonly ChatAgent[]>;
    readonly quickAccessAgentList$: Readable<readonly ChatAgent[]>;
  };
  readonly market: AgentMarket;
  readonly edits: AgentEdits;

  readonly #options: ChatAgentsStoreOptions;
  readonly #custom: CustomAgents;
  readonly #bag = new DisposableBag();

  constructor(options: ChatAgentsStoreOptions) {
    this.#options = options;
    this.market = this.#bag.add(new AgentMarket(options));
    this.#custom = this.#bag.add(new CustomAgents(options));
    this.edits = this.#bag.add(
      new AgentEdits((agentId, changes, before) => this.changeCustomAgent(agentId, changes, before)),
    );
    const { agents, pins } = this.#custom;

    const customAgentList$ = derive(() => [...agents.values()].toSorted((a, b) => b.createdAt - a.createdAt));
    this.$ = {
      customAgents: agents,
      customAgentsState$: this.#custom.state$,
      customAgentList$,
      pinAgents$: pins.$,
      pinAgentList$: derive(() => [...pins].map((id) => agents.get(id)).filter(isDefined)),
      quickAccessAgentList$: derive(() =>
        customAgentList$.value.toSorted(
          (a, b) => (a.quickAccessOrder ?? lastOrder) - (b.quickAccessOrder ?? lastOrder),
        ),
      ),
    };
  }

  /** Brings the user's agents up to date, at most once in five minutes. */
  load(): Promise<unknown> {
    return this.#custom.load();
  }

  customAgent$(agentId: string): Readable<ChatAgent | undefined> {
    return deriveByKey(this.#custom.agents, agentId);
  }

  setAgentPinned(agentId: string, isPinned: boolean): void {
    this.#custom.setPinned(agentId, isPinned);
  }

  /** Makes an agent one of the user's, and answers its id. */
  async createCustomAgent(proposal: AgentProposal): Promise<string> {
    const { author, userId } = this.#options;
    const agentId = generateUuid();
    await this.#custom.create({
      chatTools: [],
      startMessages: [],
      ...proposal,
      agentId,
      createdAt: Date.now(),
      author,
      userId,
      isOfficial: false,
    });
    return agentId;
  }

  /**
   * Shows an agent with these fields at once. Fails when the service refuses them, and then they are as before. `before` is
   * what the user saw in them when they began, if that was a while ago.
   */
  async changeCustomAgent(
    agentId: string,
    changes: Partial<ChatAgent>,
    before?: Partial<ChatAgent>,
  ): Promise<void> {
    if (!this.#custom.agents.peek(agentId)) throw new Error(`Custom agent not found: ${agentId}`);
    const replaced = await this.#custom.update(agentId, changes, before);
    for (const field of agentTextFields) {
      if (replaced[field]) this.edits.tellReplaced(agentId, field, replaced[field]);
    }
  }

  /** Publishes an agent, or withdraws it. */
  async setCustomAgentPublic(agentId: string, isPublic: boolean): Promise<void> {
    await this.changeCustomAgent(agentId, { public: isPublic });
    this.market.change(agentId, { public: isPublic });
    if (!isPublic) this.market.remove(agentId);
  }

  async removeCustomAgent(agentId: string): Promise<void> {
    await this.#custom.remove(agentId);
    this.market.remove(agentId);
  }

  /** Copies another user's agent into the user's own ones. */
  async forkPublicAgent(agentId: string): Promise<ChatAgent> {
    const agent = await this.#options.backend.forkChatAgent(agentId, generateUuid(), this.#options.author);
    this.#custom.add(agent);
    this.market.searchAgain();
    return agent;
  }

  /** Switches an agent on or off for this user. */
  async toggleFavoriteAgentEnabled(agentId: string, isEnabled: boolean): Promise<void> {
    const disabled = !isEnabled;
    try {
      await this.#options.backend.disableChatAgent(agentId, disabled);
    } catch (error) {
      console.error(`Failed to toggle chat skill enabled state for ${agentId}:`, error);
      return;
    }
    this.market.change(agentId, { disabled });
    const own = this.#custom.agents.peek(agentId);
    if (own) this.#custom.add({ ...own, disabled });
  }

  dispose(): void {
    this.#bag.dispose();
  }
}
