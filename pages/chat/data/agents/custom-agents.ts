import { asAnswered, keepHidden, withHidden } from "#/base/answers";
import { cell, type Readable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import { createTurns } from "#/base/in-turn";
import { isDefined } from "#/base/is-defined";
import { layChanges } from "#/base/lay-changes";
import { type Disposable } from "#/base/lifetime";
import { LocalChanges } from "#/base/local-changes";
import { noop } from "#/base/noop";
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

interface AgentEdit {
  readonly agentId: string;
  readonly changes: Partial<ChatAgent>;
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
  /** The agents as the service has them. */
  readonly #stored = new Map<string, ChatAgent>();
  /** Sent one after the other, so that the last edit wins. */
  readonly #updates = new TaskQueue();
  /** Edits that lie on what is stored, the oldest first. A list that is asked for now may not know of them yet. */
  readonly #unsaved = new Set<AgentEdit>();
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

  /**
   * Shows the changes at once, and sends nothing else: others may have changed other fields. What is refused is gone again.
   * Answers what others have written in these fields since they were as in `before`: it is replaced.
   */
  async update(
    agentId: string,
    changes: Partial<ChatAgent>,
    before?: Partial<ChatAgent>,
  ): Promise<Partial<ChatAgent>> {
    this.#changes.note(agentId);
    const former = this.agents.peek(agentId);
    const edit = {
      agentId,
      changes: mapLists(changes, (list, field) => keepHidden(list, listIn(former, field))),
    };
    this.#unsaved.add(edit);
    this.#show(agentId);
    try {
      return await this.#updates.enqueue(() => this.#send(edit, before));
    } finally {
      this.#unsaved.delete(edit);
      this.#show(agentId);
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

  async #send({ agentId, changes }: AgentEdit, before?: Partial<ChatAgent>): Promise<Partial<ChatAgent>> {
    const { backend, author } = this.#options;
    const known = before ?? this.#stored.get(agentId);
    const newest = await backend.getChatAgent(agentId, author).catch(() => undefined);
    const laid = mapLists(changes, (list, field) => {
      const newestList = listIn(newest, field);
      return newest ? keepHidden(layList(newestList, listIn(known, field), list), newestList) : list;
    });
    await backend.updateChatAgent({ agentId, ...mapLists(laid, withHidden) });
    const stored = this.#stored.get(agentId);
    if (stored) await this.#store([{ ...(newest ? this.#complete(newest) : stored), ...laid }]);
    const isReplaced = ([field, value]: [string, unknown]) =>
      field in changes &&
      !deepEqual(value, known?.[field as keyof ChatAgent]) &&
      !deepEqual(value, laid[field as keyof ChatAgent]);
    return Object.fromEntries(Object.entries(newest ?? {}).filter(isReplaced));
  }

  /** It may have been deleted meanwhile. */
  #show(agentId: string): void {
    const stored = this.#stored.get(agentId);
    const edits = [...this.#unsaved].filter((edit) => edit.agentId === agentId);
    if (stored) this.agents.set(agentId, Object.assign({}, stored, ...edits.map(({ changes }) => changes)));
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
    // With what can't be read of it.
    const records = agents.map((agent) => [agent.agentId, mapLists(agent, asAnswered)] as const);
    const cache = this.#caches.agents;
    try {
      await cache.change(records, removedIds);
    } catch (error) {
      logCacheFailure(error);
      if (!(error instanceof RangeError)) return;
      // One of them nests too deep to be stored. The others are.
      for (const record of records) await cache.change([record]).catch(noop);
    }
  }
}

function mapLists<Fields extends Partial<ChatAgent>>(
  fields: Fields,
  map: (list: readonly unknown[], field: string) => unknown,
): Fields {
  const mapped = Object.entries(fields).map(([field, value]: [string, unknown]) => [
    field,
    Array.isArray(value) ? map(value, field) : value,
  ]);
  return Object.fromEntries(mapped) as Fields;
}

const listIn = (agent: Partial<ChatAgent> | undefined, field: string): readonly unknown[] =>
  listOf(agent?.[field as keyof ChatAgent]);

/** Lays on a list what the user has made of it as they knew it. */
function layList(
  on: readonly unknown[],
  before: readonly unknown[],
  after: readonly unknown[],
): readonly unknown[] {
  if (deepEqual(on, before)) return after;
  const [newest, ...changes] = [on, before, after].map((list) =>
    Object.fromEntries(
      list.map((entry) => [`#${textOf(fieldsOf(entry).key) ?? JSON.stringify(entry)}`, entry]),
    ),
  );
  return Object.values(layChanges(newest!, changes[0]!, changes[1]!));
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
