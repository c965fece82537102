import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { replaceDeployment } from "#/pages/client/deployment";
import type { ChatBackend } from "../chat-backend";
import { isLocalMessage, toPlainMessage } from "../plain-message";
import { createChatBackend } from "../stream/chat-backend-gateway";
import { FaultyService, noFaults } from "./faulty-service";
import { PlainClient } from "./plain-client";
import { Random } from "./random";

const conversationIds = ["one", "two", "three"];

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["info", "warn", "error"] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const seeds = Array.from(
  { length: Number(process.env.CHAOS_SEEDS ?? 30) },
  (_, index) => index + Number(process.env.CHAOS_FROM ?? 1),
);

test.each(seeds)("seed %i: in the end the client holds what the service has", async (seed) => {
  const bag = new DisposableBag();
  try {
    await run(seed, bag);
  } finally {
    bag.dispose();
  }
});

async function run(seed: number, bag: DisposableBag): Promise<void> {
  const random = new Random(seed);
  const service = new FaultyService(random);
  for (const id of conversationIds) service.create(id);
  bag.add(
    replaceDeployment({
      endpoints: {
        PROD: { podAllocatorURL: "http://pods/route", chatRouterWsURL: "ws://router/ws", bridgeHostname: "" },
      },
    }),
  );
  const storages = { localStorage: new MemoryStorage(), sessionStorage: new MemoryStorage() };
  let page = openPage(service, storages);
  bag.add(() => page.close());
  void page.client.open("one").catch(() => {});

  service.faults = {
    lose: random.pick([0, 0.01, 0.1]),
    repeat: random.pick([0, 0.1]),
    swap: random.pick([0, 0.05]),
    refuse: random.pick([0, 0.2]),
    storeLagMs: random.pick([0, 0, 1000]),
    latencyMs: random.pick([20, 400]),
  };
  let questions = 0;
  for (let step = 0; step < 40; step++) {
    const conversationId = random.pick(conversationIds);
    switch (
      random.pick([
        "ask",
        "ask",
        "foreign",
        "open",
        "open",
        "disconnect",
        "restart",
        "clear",
        "reload",
        "sleep",
      ])
    ) {
      case "ask":
        if (page.client.conversations.has(conversationId)) {
          void page.client.ask(conversationId, `asked-${++questions}`).catch(() => {});
        }
        break;
      case "foreign":
        void service.writeTurn(conversationId);
        break;
      case "open":
        void page.client.open(conversationId).catch(() => {});
        break;
      case "disconnect":
        service.disconnectAll();
        break;
      case "restart":
        if (random.chance(0.3)) service.restart();
        break;
      case "clear":
        service.clearFrom(conversationId);
        break;
      case "reload":
        if (random.chance(0.3)) {
          page.close();
          page = openPage(service, storages);
        }
        break;
      case "sleep":
        await vi.advanceTimersByTimeAsync(random.between(1000, 20_000));
    }
    await vi.advanceTimersByTimeAsync(random.between(1, 1500));
  }

  service.faults = noFaults;
  while (service.isWriting) await vi.advanceTimersByTimeAsync(1000);
  service.disconnectAll();
  await vi.advanceTimersByTimeAsync(60_000);

  const shown = [...page.client.conversations.keys()];
  const held = shown.map((id) =>
    page.client.conversations.get(id)!.filter((message) => !isLocalMessage(message)),
  );
  expect(held).toEqual(shown.map((id) => service.messagesOf(id).map(toPlainMessage)));
}

function openPage(service: FaultyService, storages: { localStorage: Storage; sessionStorage: Storage }) {
  const backend: ChatBackend & Disposable = createChatBackend("user", service.call, {
    openSocket: service.openSocket,
    fetch: service.fetch,
    ...storages,
  });
  const client = new PlainClient(backend);
  return {
    client,
    close() {
      client.dispose();
      backend.dispose();
    },
  };
}

class MemoryStorage implements Storage {
  readonly #texts = new Map<string, string>();
  get length(): number {
    return this.#texts.size;
  }
  key(index: number): string | null {
    return [...this.#texts.keys()][index] ?? null;
  }
  getItem(key: string): string | null {
    return this.#texts.get(key) ?? null;
  }
  setItem(key: string, text: string): void {
    this.#texts.set(key, text);
  }
  removeItem(key: string): void {
    this.#texts.delete(key);
  }
  clear(): void {
    this.#texts.clear();
  }
}
