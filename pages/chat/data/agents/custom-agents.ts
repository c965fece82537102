import { asAnswered, listWithHidden } from "#/base/answers";
import { cell, type Readable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import { createTurns } from "#/base/in-turn";
import { isDefined } from "#/base/is-defined";
import { type Disposable } from "#/base/lifetime";
import { LocalChanges } from "#/base/local-changes";
import type { PagedListState } from "#/base/paged-list";
import { ReactiveMap } from "#/base/reactive-map";
import { ReactiveSet } from "#/base/reactive-set";
import { fieldsOf, listOf, listReader, otherwise, textOf } from "#/base/read-fields";
import { TaskQueue } from "#/base/task-queue";
import { createThrottledLoader } from "#/base/throttled-loader";
import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import { readAgent } from "#/pages/client/records/agent";
import { type ChatAgent, toChatAgent } from "../transport/chat-agent";
import type { ChatBackend } from "../transport/chat-backend";

export interface AgentCaches {
  readonly agents: KeyValueStore<unknown>;
  readonly pins: KeyValueStore<unknown>;
}

interface CustomAgentsOptions {
  readonly userId: string;
  /** The user's name, which their agents bear. */
  readonly author: string;
  readonly backend: ChatBackend;
  readonly caches?: AgentCaches;
}

const pinListKey = "pin-list";

/** The agents that a user made or copied, and which are pinned: there at once from the last time. */
export class CustomAgents implements Disposable {
  readonly agents = new ReactiveMap<string, ChatAgent>([], { equal: deepEqual });
  /** In the order of pinning. Those of other users of this machine are among them, so that they don't get lost. */
  readonly pins = new ReactiveSet<string>();

  /** How it goes with the service's list of them. */
  readonly state$: Readable<PagedListState>;

  readonly #state$ = cell<PagedListState>({ kind: "loading" });
  readonly #options: CustomAgentsOptions;
  readonly #caches: AgentCaches;
  readonly #changes = new LocalChanges();
  /** The agents as the service has them, for the case that it refuses a change. */
  readonly #stored = new Map<string, ChatAgent>();
  /** Sent one after the other, so that the last edit wins. */
  readonly #updates = new TaskQueue();
  /** What a list that is asked for now may not know of yet. */
  readonly #unsaved = new Set<ChatAgent>();
  readonly #pinTurns = createTurns();

  constructor(options: CustomAgentsOptions) {
    this.#options = options;
    this.state$ = this.#state$;
    this.#caches = options.caches ?? {
      agents: openAgentCache(),
      pins: openKeyValueStore("chat-agents-db", "chat-agents"),
    };
  }

  /** Brings the agents up to date, at most once in five minutes. When that has never worked there are none. */
  readonly load = createThrottledLoader(async () => {
    const { backend, author } = this.#options;
    const former = this.#state$.peek();
    this.#state$.set({ kind: "loading" });
    const asked = this.#changes.ask();
    const underWay = new Set([...this.#unsaved].map(({ agentId }) => agentId));
    const [answer] = await Promise.allSettled([backend.listChatAgents(author), this.#readCaches()]);
    if (answer.status === "rejected") {
      const isKnown = former.kind === "ready";
      if (!isKnown) this.agents.clear();
      this.#state$.set(isKnown ? former : { kind: "failed", error: answer.reason });
      throw answer.reason;
    }
    const isNewer = ({ agentId }: ChatAgent) =>
      underWay.has(agentId) || this.#changes.isNewer(agentId, asked);
    const listed = answer.value.filter((agent) => !isNewer(agent)).map((agent) => this.#complete(agent));
    const changed = listed.filter((agent) => !deepEqual(this.#stored.get(agent.agentId), agent));
    const next = new Map(
      [...listed, ...[...this.agents.values()].filter(isNewer)].map((agent) => [agent.agentId, agent]),
    );
    const left = [...this.agents.keys()].filter((id) => !next.has(id));
    this.agents.replace(next);
    this.#state$.set({ kind: "ready", hasMore: false });
    await this.#store(changed, left);
    return true;
  });

  /** Adds an agent that the service has already. */
  add(agent: ChatAgent): void {
    this.#changes.note(agent.agentId);
    this.agents.set(agent.agentId, agent);
    void this.#store([agent]);
  }

  async create(agent: ChatAgent): Promise<void> {
    const { backend, author } = this.#options;
    this.add(await backend.createChatAgent(agent, author));
  }

  /** Shows the edited agent at once. When the service refuses it, the agent is as before. */
  async update(agent: ChatAgent): Promise<void> {
    const { agentId } = agent;
    const { backend } = this.#options;
    const stored = this.#stored.get(agentId);
    this.#changes.note(agentId);
    const asked = this.#changes.ask();
    this.agents.set(agentId, agent);
    this.#unsaved.add(agent);
    try {
      await this.#updates.enqueue(() => backend.updateChatAgent(changesOf(agent, stored)));
      await this.#store([agent]);
    } catch (error) {
      // A later edit is still on its way.
      if (this.#changes.isNewer(agentId, asked)) throw error;
      const stored = this.#stored.get(agentId);
      if (stored) this.agents.set(agentId, stored);
      else this.agents.delete(agentId);
      throw error;
    } finally {
      this.#unsaved.delete(agent);
    }
  }

  async remove(agentId: string): Promise<void> {
    await this.#options.backend.deleteChatAgent(agentId);
    this.#changes.noteRemoval(agentId);
    this.agents.delete(agentId);
    if (this.pins.has(agentId)) this.setPinned(agentId, false);
    await this.#store([], [agentId]);
  }

  setPinned(agentId: string, isPinned: boolean): void {
    if (isPinned) this.pins.add(agentId);
    else this.pins.delete(agentId);
    const { pins } = this.#caches;
    this.#pinTurns(async () => {
      // Another window may have pinned others.
      const others = readPins(await pins.get(pinListKey)).filter((id) => id !== agentId);
      await pins.change([[pinListKey, isPinned ? [...others, agentId] : others]]);
    }).catch(logCacheFailure);
  }

  dispose(): void {
    this.agents.dispose();
    this.pins.dispose();
    this.#updates.clear();
  }

  /** The service may not have what only this client knows of an agent. */
  #complete(agent: ChatAgent): ChatAgent {
    const known = this.agents.peek(agent.agentId);
    return {
      ...agent,
      slotConfig: agent.slotConfig ?? known?.slotConfig,
      examples: agent.examples ?? known?.examples,
    };
  }

  async #readCaches(): Promise<void> {
    const { agents, pins } = this.#caches;
    try {
      if (this.agents.$.peek().size === 0) {
        const own = (await agents.values())
          .map(fromCached)
          .filter(isDefined)
          .filter(({ userId }) => userId === this.#options.userId);
        for (const agent of own) this.#stored.set(agent.agentId, agent);
        this.agents.change(own.map((agent) => [agent.agentId, agent]));
      }
      if (this.pins.size === 0) this.pins.replace(readPins(await pins.get(pinListKey)));
    } catch (error) {
      logCacheFailure(error);
    }
  }

  async #store(agents: readonly ChatAgent[], removedIds: readonly string[] = []): Promise<void> {
    for (const id of removedIds) this.#stored.delete(id);
    for (const agent of agents) this.#stored.set(agent.agentId, agent);
    if (agents.length + removedIds.length === 0) return;
    try {
      await this.#caches.agents.change(
        agents.map((agent) => [agent.agentId, toCached(agent)]),
        removedIds,
      );
    } catch (error) {
      logCacheFailure(error);
    }
  }
}

/** What an update of an agent sends: the whole agent, and with it what couldn't be read of the stored one. */
function changesOf(agent: ChatAgent, stored?: ChatAgent): ChatAgent {
  const fields = Object.entries(agent).map(([field, value]: [string, unknown]) => {
    const former = stored?.[field as keyof ChatAgent];
    const isList = Array.isArray(value);
    // What was empty before may just not have been readable.
    const isStillEmpty = (isList ? value.length === 0 : value === "") && deepEqual(value, former);
    if (isStillEmpty) return [field, undefined];
    return [field, isList ? listWithHidden(value, listOf(former)) : value];
  });
  return Object.fromEntries(fields) as ChatAgent;
}

/** As it is kept on this machine: with what can't be read of it. */
function toCached(agent: ChatAgent): unknown {
  const fields = Object.entries(agent).map(([field, value]: [string, unknown]) => [
    field,
    Array.isArray(value) ? asAnswered(value) : value,
  ]);
  return Object.fromEntries(fields);
}

function fromCached(value: unknown): ChatAgent | undefined {
  const record = readAgent(value);
  return record && toChatAgent(record, textOf(fieldsOf(value).author));
}

const readPins = otherwise(listReader(textOf), []);

const openAgentCache = () => openKeyValueStore<unknown>("custom-chat-agents-db", "custom-chat-agents");

/** Removes a user's agents from this machine. Which ones are pinned is known nowhere else, and stays. */
export async function forgetCustomAgents(userId: string): Promise<void> {
  const cache = openAgentCache();
  const own = (await cache.values()).map(fieldsOf).filter((agent) => agent.userId === userId);
  await cache.change([], own.map(({ agentId }) => textOf(agentId)).filter(isDefined));
}

function logCacheFailure(error: unknown): void {
  console.error("[ChatAgentsStore] the agents on this machine could not be read or written", error);
}
