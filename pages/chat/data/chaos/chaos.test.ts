import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { ChatStore } from "../chat-store";
import { toPlainChatMessage } from "../messages/chat-message";
import { isLocalMessage, type PlainChatMessage, toPlainMessage } from "../plain-message";
import { createChatBackend } from "../stream/chat-backend-gateway";
import { FaultyService, noFaults } from "./faulty-service";
import { MemoryStorage } from "../stream/memory-storage";
import { Random } from "./random";

// Plays a chat over a service that has a bad day, and looks whether all is there in the end. The seed alone decides what
// happens. As many seeds as one likes: CHAOS_SEEDS=10000 CHAOS_FROM=1 npx vitest run --project unit pages/chat/data/chaos
const count = Number(process.env.CHAOS_SEEDS ?? 60);
const from = Number(process.env.CHAOS_FROM ?? 1);
const seeds = Array.from({ length: count }, (_, index) => from + index);

const conversationIds = ["one", "two", "three"];

interface World {
  readonly random: Random;
  readonly service: FaultyService;
  page: Page;
}

type Action = (world: World, conversationId: string) => unknown;

const ask: Action = ({ page }) => void page.store.startCompletion({ input: "Tell me" });
const open: Action = ({ page }, id) => void page.store.openConversation(id);
const actions: readonly Action[] = [
  ask,
  ask,
  open,
  open,
  ({ page, random }) => {
    const questions = page.store.$.conversationMessages$
      .peek()
      ?.peek()
      .filter(({ role }) => role === "user");
    if (questions?.length) void page.store.resendMessage(random.pick(questions).id);
  },
  ({ page }) => page.store.abort(),
  // Somebody on another machine asks something, or removes it.
  ({ service }, id) => void service.writeTurn(id),
  ({ service }, id) => service.clearFrom(id),
  ({ service }) => service.disconnectAll(),
  ({ service }) => service.freezeAll(),
  ({ service, random }) => random.chance(0.3) && service.restart(),
  (world) => {
    if (!world.random.chance(0.3)) return;
    // The old page ends without a word: what it would still store is lost.
    const former = world.page;
    world.page = new Page(world.service, former.localStorage.copy(), former.sessionStorage.copy());
    former.close();
  },
  ({ random }) => vi.advanceTimersByTimeAsync(random.between(1000, 20_000)),
];

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["info", "warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test.each(seeds)("seed %i: in the end every conversation is as the service has it", async (seed) => {
  const random = new Random(seed);
  vi.spyOn(Math, "random").mockImplementation(() => random.next());
  const PROD = {
    podAllocatorURL: "http://pods/route",
    chatRouterWsURL: "ws://router/ws",
    bridgeHostname: "",
  };
  const restoreDeployment = replaceDeployment({ endpoints: { PROD } });
  const service = new FaultyService(random);
  for (const id of conversationIds) service.create(id);
  const world: World = { random, service, page: new Page(service) };
  try {
    service.faults = {
      lose: random.pick([0, 0.01, 0.1]),
      repeat: random.pick([0, 0.1]),
      swap: random.pick([0, 0.05]),
      refuse: random.pick([0, 0.2]),
      storeLagMs: random.pick([0, 0, 1000]),
      latencyMs: random.pick([20, 400]),
    };
    for (let step = 0; step < 40; step++) {
      await random.pick(actions)(world, random.pick(conversationIds));
      await vi.advanceTimersByTimeAsync(random.between(1, 1500));
    }

    service.faults = noFaults;
    while (service.isWriting) await vi.advanceTimersByTimeAsync(1000);
    service.disconnectAll();
    await vi.advanceTimersByTimeAsync(60_000);
    for (const id of service.conversationIds) {
      void world.page.store.conversationStore.loadConversation(id);
      await vi.advanceTimersByTimeAsync(1000);
    }
    const held = service.conversationIds.map((id) => world.page.messagesOf(id));
    expect(held).toEqual(service.conversationIds.map((id) => service.messagesOf(id).map(toPlainMessage)));
    // Nothing is answered for ever: silence ends it.
    await vi.advanceTimersByTimeAsync(240_000);
    expect([...world.page.store.chatContainerStore.processingState$.keys()]).toEqual([]);
  } finally {
    world.page.close();
    restoreDeployment();
  }
});

/** The chat's part of a page. */
class Page {
  readonly store: ChatStore;
  readonly localStorage: MemoryStorage;
  readonly sessionStorage: MemoryStorage;
  readonly #backend;

  constructor(
    service: FaultyService,
    localStorage = new MemoryStorage(),
    sessionStorage = new MemoryStorage(),
  ) {
    this.localStorage = localStorage;
    this.sessionStorage = sessionStorage;
    const { openSocket, fetch, call } = service;
    this.#backend = createChatBackend("user", call, { openSocket, fetch, localStorage, sessionStorage });
    this.store = new ChatStore({
      user: { uid: "user", username: "Ann", nickname: "", email: "", url: "" },
      backend: this.#backend,
      callProcedure: call,
      lang$: cell("en"),
      mountPoints$: cell([]),
    });
  }

  /** What the service must have, too. */
  messagesOf(conversationId: string): PlainChatMessage[] {
    const messages = this.store.conversationStore.getConversation(conversationId)?.messages.peek() ?? [];
    return messages.map(toPlainChatMessage).filter((message) => !isLocalMessage(message));
  }

  close(): void {
    this.store.dispose();
    this.#backend.dispose();
  }
}
