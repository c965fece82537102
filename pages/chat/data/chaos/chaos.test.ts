import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { toPlainChatMessage } from "../conversations/messages/chat-message";
import { isLocalMessage, type PlainChatMessage, toPlainMessage } from "../transport/plain-message";
import { ChatWindow } from "./chat-window";
import { noFaults } from "./faults";
import { FaultyService, refusedInput } from "./faulty-service";
import { Random } from "./random";
import type { ServedConversation } from "./served-conversation";

// Two windows chat over a service that has a bad day, and in the end nothing is lost. The seed alone decides what happens.
// As many seeds as one likes: CHAOS_SEEDS=10000 CHAOS_FROM=1 npx vitest run --project unit pages/chat/data/chaos
const count = Number(process.env.CHAOS_SEEDS ?? 70);
const from = Number(process.env.CHAOS_FROM ?? 1);
const seeds = Array.from({ length: count }, (_, index) => from + index);

interface World {
  readonly random: Random;
  readonly service: FaultyService;
  readonly windows: ChatWindow[];
  /** The tools that were chosen last for each conversation, and the agent. */
  readonly tools: Map<string, string[]>;
  readonly agents: Map<string, string>;
}

/** What somebody does in one of the windows, or what happens to the service. */
type Action = (world: World, window: ChatWindow, conversation: ServedConversation) => unknown;

const ask: Action = (_, window) => window.say("Tell me");
const open: Action = (_, { store }, { record }) => void store.openConversation(record.conversationId);
const answer: Action = (_, window) => window.answer();
/** One window chooses the tools, the other the agent: neither undoes what the other did. */
const choose: Action = ({ random, windows, tools, agents }, window) => {
  const { openId } = window;
  if (openId === undefined) return;
  const { chatTools$, agentId$ } = window.store.conversationStore.$$;
  const choice = `choice-${random.next()}`;
  if (window === windows[0]) {
    chatTools$.set([choice]);
    tools.set(openId, [choice]);
  } else {
    agentId$.set(choice);
    agents.set(openId, choice);
  }
};
const actions: readonly Action[] = [
  ask,
  ask,
  open,
  open,
  answer,
  answer,
  (_, window) => window.say(refusedInput),
  ({ random }, { store }) => {
    const messages = store.$.conversationMessages$.peek()?.peek() ?? [];
    const questions = messages.filter((message) => message.role === "user" && !isLocalMessage(message));
    if (questions.length > 0) void store.resendMessage(random.pick(questions).id);
  },
  (_, window) => window.stop(),
  (day, window) => {
    window.store.newConversation();
    if (day.random.chance(0.5)) window.say("Something new");
  },
  choose,
  // Somebody on another machine asks something, and one looks at it while it is being answered. Or it is taken back.
  async (day, window, conversation) => {
    void conversation.answer(`question-${day.random.next()}`);
    await vi.advanceTimersByTimeAsync(day.random.between(0, 1000));
    open(day, window, conversation);
  },
  ({ random }, _, conversation) => conversation.clearFrom(random.between(0, conversation.messages.length)),
  ({ service }) => service.disconnect(0.7),
  ({ service }) => service.freeze(),
  ({ service, random }) => random.chance(0.3) && service.restart(),
  async ({ random, windows, tools, agents, service }, window) => {
    if (!random.chance(0.3)) return;
    // A reply that is being written has most to lose.
    window.say("Tell me");
    await vi.advanceTimersByTimeAsync(random.between(0, 1000));
    windows[windows.indexOf(window)] = window.reload();
    // What the former page has sent still arrives.
    await vi.advanceTimersByTimeAsync(11_000);
    for (const [id, { record }] of service.conversations) {
      if (tools.get(id)?.[0] !== record.chatTools[0]) tools.delete(id);
      if (agents.get(id) !== record.agentId) agents.delete(id);
    }
  },
  ({ random }) => vi.advanceTimersByTimeAsync(random.between(1000, 20_000)),
];

let world: World;

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["debug", "info", "warn", "error"] as const) {
    if (!process.env.CHAOS_LOG) vi.spyOn(console, level).mockReturnValue();
  }
  const PROD = {
    podAllocatorURL: "http://pods/route",
    chatRouterWsURL: "ws://router/ws",
    bridgeHostname: "",
  };
  replaceDeployment({ endpoints: { PROD } });
});
afterEach(async () => {
  for (const window of world.windows) window.close();
  await vi.advanceTimersByTimeAsync(0); // what was under way fails now
  vi.clearAllMocks(); // they remember every call, which many thousand seeds can't afford
});

function begin(seed: number): World {
  const random = new Random(seed);
  vi.spyOn(Math, "random").mockImplementation(random.next);
  const service = new FaultyService(random);
  for (const id of ["one", "two", "three"]) service.create(id);
  const windows = [new ChatWindow(service), new ChatWindow(service)];
  return (world = { random, service, windows, tools: new Map(), agents: new Map() });
}

test.each(seeds)("seed %i: in the end every conversation is as the service has it", async (seed) => {
  const { random, service, windows } = begin(seed);
  service.faults = {
    lose: random.pick([0, 0.01, 0.1]),
    repeat: random.pick([0, 0.1]),
    swap: random.pick([0, 0.05]),
    refuse: random.pick([0, 0.2]),
    late: random.pick([0, 0.3]),
    storeLagMs: random.pick([0, 0, 1000]),
    latencyMs: random.pick([20, 400]),
  };
  for (let step = 0; step < 40; step++) {
    const conversation = random.pick([...service.conversations.values()]);
    await random.pick(actions)(world, random.pick(windows), conversation);
    await vi.advanceTimersByTimeAsync(random.between(1, 1500));
  }

  for (const window of windows) choose(world, window, random.pick([...service.conversations.values()]));
  await vi.advanceTimersByTimeAsync(1000);

  service.faults = noFaults;
  // What is missing isn't fetched over and over again.
  expect(service.mostFetches).toBeLessThan(25);
  // Mostly nothing helps but the windows' own care.
  if (random.chance(0.2)) service.disconnect();
  await expectSoon(expectNothingLost);
  // Nobody has gone deaf.
  for (const [id, conversation] of service.conversations) void conversation.answer(`last-${id}`);
  await expectSoon(expectNothingLost);
});

test("a page that is loaded anew knows what it had heard of a reply that isn't stored yet", async () => {
  const { random, service, windows } = begin(1);
  service.faults = { ...noFaults, storeLagMs: 1000 };
  for (let left = 30; left > 0; left--) {
    windows[0]!.say("Tell me");
    await vi.advanceTimersByTimeAsync(random.between(100, 1500));
    windows[0] = windows[0]!.reload();
    await vi.advanceTimersByTimeAsync(900);
    expect(windows[0].forgotten).toEqual([]);
  }
});

/** The windows may take a few minutes to make good what they have missed. */
async function expectSoon(check: () => Promise<void>): Promise<void> {
  const users = new Map<string, ChatWindow>();
  for (let left = 30; ; left--) {
    while (world.service.isWriting) await vi.advanceTimersByTimeAsync(1000);
    try {
      return await check();
    } catch (error) {
      if (left === 0) throw error;
    }
    answerQuestions(users);
    await vi.advanceTimersByTimeAsync(left > 20 ? 1000 : 12_000);
  }
}

/** Whatever the service wants to know can be answered in any window, one question after the other. */
function answerQuestions(users: Map<string, ChatWindow>): void {
  const { service, windows, random } = world;
  const isAnswered = (id: string) => windows.some(({ answered }) => answered.has(id));
  for (const window of windows) {
    for (const [conversationId, { question }] of service.conversations) {
      if (!question || isAnswered(question.id)) continue;
      if (!users.has(question.id)) users.set(question.id, random.pick(windows));
      if (users.get(question.id) !== window) continue;
      if (window.openId === conversationId) window.answer();
      else void window.store.openConversation(conversationId);
      break;
    }
  }
}

async function expectNothingLost(): Promise<void> {
  const { service, windows, tools, agents } = world;
  const stores = windows.map(({ store }) => store.conversationStore);
  const loads = [...service.conversations.keys()].flatMap((id) =>
    stores.map((store) => store.loadConversation(id)),
  );
  void Promise.all(loads);
  await vi.advanceTimersByTimeAsync(100);
  // Nothing is answered for ever.
  for (const { store } of windows) expect([...store.chatContainerStore.processingState$.keys()]).toEqual([]);
  expect(windows.flatMap(({ askedAgain }) => askedAgain)).toEqual([]);
  expect(windows.flatMap(({ forgotten }) => forgotten)).toEqual([]);
  for (const [id, { messages, record }] of service.conversations) {
    for (const [index, window] of windows.entries()) {
      const held = stores[index]!.getConversation(id)?.messages.peek().map(toPlainChatMessage) ?? [];
      expect(held.filter((message) => !isLocalMessage(message))).toEqual(messages.map(toPlainMessage));
      expectOwnMessages(window, id, held);
    }
    const isBegunHere = windows.some(({ sent }) =>
      [...sent.values()].some(({ conversationId, isRefused }) => conversationId === id && !isRefused),
    );
    if (isBegunHere) expect(record.title).toBe("A title");
    if (tools.has(id)) expect(record.chatTools).toEqual(tools.get(id));
    if (agents.has(id)) expect(record.agentId).toEqual(agents.get(id));
  }
}

/** Each message that was sent has been taken in once, or stands there with the reason why not. */
function expectOwnMessages(window: ChatWindow, id: string, held: readonly PlainChatMessage[]): void {
  const { taken, doubled } = world.service;
  expect(doubled).toEqual([]);
  for (const [messageId, { conversationId, isRefused }] of window.sent) {
    if (conversationId !== id) continue;
    expect(taken.has(messageId)).toBe(!isRefused);
    const own = held.filter((each) => each.id === messageId || each.id === `${messageId}-error`);
    if (isRefused) expect(own).toHaveLength(2);
  }
}
