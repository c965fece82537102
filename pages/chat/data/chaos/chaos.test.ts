import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { MemoryStorage } from "#/base/memory-storage";
import { replaceDeployment } from "#/pages/client/deployment";
import { ChatStore } from "../chat-store";
import { toPlainChatMessage } from "../conversations/messages/chat-message";
import { createChatBackend } from "../transport/chat-backend-gateway";
import { isLocalMessage, toPlainMessage } from "../transport/plain-message";
import { noFaults } from "./faults";
import { FaultyService } from "./faulty-service";
import { Random } from "./random";
import type { ServedConversation } from "./served-conversation";

// Plays a chat over a service that has a bad day, and looks whether all is there in the end. The seed alone decides what
// happens. As many seeds as one likes: CHAOS_SEEDS=10000 CHAOS_FROM=1 npx vitest run --project unit pages/chat/data/chaos
const count = Number(process.env.CHAOS_SEEDS ?? 60);
const from = Number(process.env.CHAOS_FROM ?? 1);
const seeds = Array.from({ length: count }, (_, index) => from + index);

interface World {
  readonly random: Random;
  readonly service: FaultyService;
  page: Page;
}

type Action = (world: World, conversation: ServedConversation) => unknown;

const ask: Action = ({ page }) => void page.store.startCompletion({ input: "Tell me" });
const open: Action = ({ page }, { record }) => void page.store.openConversation(record.conversationId);
const actions: readonly Action[] = [
  ask,
  ask,
  open,
  open,
  ({ page, random }) => {
    const messages = page.store.$.conversationMessages$.peek()?.peek() ?? [];
    const questions = messages.filter(({ role }) => role === "user");
    if (questions.length > 0) void page.store.resendMessage(random.pick(questions).id);
  },
  ({ page }) => page.store.abort(),
  // Somebody on another machine asks something, or takes it back.
  ({ random }, conversation) => void conversation.answer(`question-${random.next()}`),
  ({ random }, conversation) => conversation.clearFrom(random.between(0, conversation.messages.length)),
  ({ service }) => service.disconnectAll(),
  ({ service }) => service.freezeAll(),
  ({ service, random }) => random.chance(0.3) && service.restart(),
  (day) => {
    if (!day.random.chance(0.3)) return;
    // The old page ends without a word: what it would still store is lost.
    const former = day.page;
    const [localStorage, sessionStorage] = [former.localStorage, former.sessionStorage].map(
      ({ texts }) => new MemoryStorage(texts),
    );
    day.page = new Page(day.service, localStorage, sessionStorage);
    former.close();
  },
  ({ random }) => vi.advanceTimersByTimeAsync(random.between(1000, 20_000)),
];

let world: World;

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["debug", "info", "warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
  const PROD = {
    podAllocatorURL: "http://pods/route",
    chatRouterWsURL: "ws://router/ws",
    bridgeHostname: "",
  };
  replaceDeployment({ endpoints: { PROD } });
});
afterEach(async () => {
  world.page.close();
  await vi.advanceTimersByTimeAsync(0); // what was under way fails now
  vi.clearAllMocks(); // they remember every call, which many thousand seeds can't afford
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test.each(seeds)("seed %i: in the end every conversation is as the service has it", async (seed) => {
  const random = new Random(seed);
  vi.spyOn(Math, "random").mockImplementation(random.next);
  const service = new FaultyService(random);
  const conversations = ["one", "two", "three"].map((id) => service.create(id));
  world = { random, service, page: new Page(service) };

  service.faults = {
    lose: random.pick([0, 0.01, 0.1]),
    repeat: random.pick([0, 0.1]),
    swap: random.pick([0, 0.05]),
    refuse: random.pick([0, 0.2]),
    storeLagMs: random.pick([0, 0, 1000]),
    latencyMs: random.pick([20, 400]),
  };
  for (let step = 0; step < 40; step++) {
    await random.pick(actions)(world, random.pick(conversations));
    await vi.advanceTimersByTimeAsync(random.between(1, 1500));
  }

  service.faults = noFaults;
  while (service.isWriting) await vi.advanceTimersByTimeAsync(1000);
  service.disconnectAll();
  await vi.advanceTimersByTimeAsync(60_000);
  const { conversationStore, chatContainerStore } = world.page.store;
  for (const [id, { messages }] of service.conversations) {
    void conversationStore.loadConversation(id);
    await vi.advanceTimersByTimeAsync(1000);
    const held = conversationStore.getConversation(id)!.messages.peek().map(toPlainChatMessage);
    expect(held.filter((message) => !isLocalMessage(message))).toEqual(messages.map(toPlainMessage));
  }
  // Nothing is answered for ever: silence ends it.
  await vi.advanceTimersByTimeAsync(240_000);
  expect([...chatContainerStore.processingState$.keys()]).toEqual([]);
});

/** The chat's part of a page. */
class Page {
  readonly store: ChatStore;
  readonly localStorage: MemoryStorage;
  readonly sessionStorage: MemoryStorage;
  readonly #backend;

  constructor(
    { openSocket, fetch, call }: FaultyService,
    localStorage = new MemoryStorage(),
    sessionStorage = new MemoryStorage(),
  ) {
    this.localStorage = localStorage;
    this.sessionStorage = sessionStorage;
    this.#backend = createChatBackend("user", call, { openSocket, fetch, localStorage, sessionStorage });
    this.store = new ChatStore({
      user: { uid: "user", username: "Ann", nickname: "", email: "", url: "" },
      backend: this.#backend,
      callProcedure: call,
      lang$: cell("en"),
      mountPoints$: cell([]),
    });
  }

  close(): void {
    this.store.dispose();
    this.#backend.dispose();
  }
}
