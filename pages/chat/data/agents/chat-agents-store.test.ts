/*
 * Exercises ChatAgentsStore with in-memory caches and small stub backends in place of the service.
 * Stores are opened through one helper, which lays a test's stub methods over the logged-out
 * backend. Two stores given the same caches act as two windows or as a later start on the same
 * machine, while two given only the same backend share nothing but the service. Promises that a
 * test settles by hand hold an answer back, so that what is shown in the meantime can be checked.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { readAgent } from "#/pages/client/records/agent";
import { type ChatAgent, toChatAgent } from "../transport/chat-agent";
import { createLoggedOutChatBackend } from "../transport/logged-out-backend";
import { ChatAgentsStore } from "./chat-agents-store";

const opened: ChatAgentsStore[] = [];
// Taking the stores out with splice empties the list, so a store from one test isn't disposed
// again after the next.
afterEach(() => opened.splice(0).forEach((store) => store.dispose()));

const newCaches = () => ({
  agents: createMemoryStore<ChatAgent>(),
  pins: createMemoryStore<readonly string[]>(),
});

/**
 * The owner matches the default user of open, so cached copies count as that user's own. With the
 * same createdAt throughout, the newest-first sort keeps the order in which agents were listed.
 */
function agent(agentId: string, fields: Partial<ChatAgent> = {}): ChatAgent {
  const required = { name: agentId, prompt: "", author: "ann", userId: "ann", isOfficial: false };
  return { agentId, ...required, chatTools: [], startMessages: [], createdAt: 1, ...fields };
}

/**
 * Caches are new for each call unless a test passes its own, so sharing between stores is always
 * deliberate.
 */
function open(backend: object, { caches = newCaches(), userId = "ann" } = {}) {
  const store = new ChatAgentsStore({
    userId,
    author: userId,
    backend: { ...createLoggedOutChatBackend(), ...backend },
    lang$: cell("en"),
    caches,
  });
  opened.push(store);
  return store;
}

const namesOf = ({ $ }: ChatAgentsStore) => $.customAgentList$.value.map(({ name }) => name);

test("windows that pin agents at the same time keep each other's", async () => {
  const caches = newCaches();
  const backend = { listChatAgents: async () => [agent("a"), agent("b"), agent("c")] };
  const [first, second] = [open(backend, { caches }), open(backend, { caches })];
  await Promise.all([first.load(), second.load()]);
  first.setAgentPinned("a", true);
  first.setAgentPinned("b", true);
  // Pinning returns before the cache is written, hence the wait.
  await vi.waitFor(async () => expect(await caches.pins.get("pin-list")).toEqual(["a", "b"]));
  // The second store loaded before anything was pinned. Its write still keeps "a" and "b", because
  // the stored list is read again right before "c" is appended.
  second.setAgentPinned("c", true);
  await vi.waitFor(async () => expect(await caches.pins.get("pin-list")).toEqual(["a", "b", "c"]));
});

test("a user's agents are there at once the next time, another user's never, and a failed load is repeated", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const caches = newCaches();
  const examples = [{ type: "list" as const, key: "k", title: "t" }];
  await open({ listChatAgents: async () => [agent("a", { examples }), agent("gone")] }, { caches }).load();

  let answer: (list: ChatAgent[] | Error) => void = () => {};
  // Each request replaces answer, so it settles the latest load only. Until then the list can come
  // from nowhere but the cache.
  const listChatAgents = () =>
    new Promise((resolve, reject) => {
      answer = (list) => (list instanceof Error ? reject(list) : resolve(list));
    });
  // The cached records bear the userId "ann" and are passed over for "bob". They must also survive
  // his load, since the next store reads them.
  const other = open({}, { caches, userId: "bob" });
  await other.load();
  expect(namesOf(other)).toEqual([]);

  const store = open({ listChatAgents }, { caches });
  const failing = store.load();
  await vi.waitFor(() => expect(namesOf(store)).toEqual(["a", "gone"]));
  answer(new Error("offline"));
  await failing;
  // No list had ever arrived in this store, so the failure clears the cached agents instead of
  // leaving them shown.
  expect(namesOf(store)).toEqual([]);

  const loading = store.load();
  await vi.waitFor(() => expect(namesOf(store)).toEqual(["a", "gone"]));
  answer([agent("a", { name: "A" })]);
  await loading;
  // The name comes from the service, whereas the examples, which this answer lacks, are carried
  // over from the cached agent.
  expect(store.$.customAgentList$.value).toMatchObject([{ name: "A", examples }]);
  expect((await caches.agents.values()).map(({ agentId }) => agentId)).toEqual(["a"]);
});

test("an agent that nests too deep to be stored doesn't keep the others from being there at once", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const agents = createMemoryStore<ChatAgent>();
  const caches = newCaches();
  // One deep agent makes the whole batch throw. After a RangeError the records are written one by
  // one, and "b", which follows the deep one, shows that the loop goes on past it.
  caches.agents.change = async (entering, leaving) => {
    if (entering.some(([id]) => id === "deep")) throw new RangeError("Maximum call stack size exceeded");
    await agents.change(entering, leaving);
  };
  await open({ listChatAgents: async () => [agent("a"), agent("deep"), agent("b")] }, { caches }).load();
  expect((await agents.values()).map(({ agentId }) => agentId)).toEqual(["a", "b"]);
});

test.each([
  { fails: ["One"], shown: "Two" },
  { fails: ["Two"], shown: "One" },
  { fails: ["One", "Two"], shown: "a" },
])("when the service refuses $fails, $shown is shown", async ({ fails, shown }) => {
  vi.spyOn(console, "error").mockReturnValue();
  const store = open({
    listChatAgents: async () => [agent("a")],
    updateChatAgent: async ({ name }: Partial<ChatAgent>) => {
      if (fails.includes(name!)) throw new Error("refused");
    },
  });
  await store.load();
  // Both edits are laid on the agent before either is sent, so the later name shows at once.
  const edits = ["One", "Two"].map((name) => store.changeCustomAgent("a", { name }));
  expect(namesOf(store)).toEqual(["Two"]);
  // A refused edit rejects its own promise, which must not end the test.
  await Promise.allSettled(edits);
  // A refused edit is lifted off and the rest remains: if "Two" fails, the stored "One" reappears,
  // and if both fail, the loaded "a" does.
  expect(namesOf(store)).toEqual([shown]);
});

test("saving an agent deletes nothing that can't be read of it, also after another start", async () => {
  const answer = {
    agentId: "a",
    userId: "ann",
    prompt: 5,
    startMessages: ["Hi", { zh: "你好" }],
    chatTools: "b",
  };
  const sent: object[] = [];
  const caches = newCaches();
  const backend = {
    listChatAgents: async () => [toChatAgent(readAgent(answer)!)],
    updateChatAgent: async (changes: object) => void sent.push(changes),
  };
  await open(backend, { caches }).load();
  // This list never arrives, so the agent, along with the entry that can't be read, has to come
  // from the cache.
  const store = open({ ...backend, listChatAgents: () => new Promise(() => {}) }, { caches });
  void store.load();
  await vi.waitFor(() => expect(store.$.customAgents.peek("a")?.startMessages).toEqual(["Hi"]));
  await store.changeCustomAgent("a", { name: "A", startMessages: ["Hello"] });
  // Only the edited fields are sent, so the unreadable prompt and chatTools stay untouched at the
  // service. The hidden second message goes back in behind the new text.
  expect(sent).toEqual([{ agentId: "a", name: "A", startMessages: ["Hello", { zh: "你好" }] }]);
});

test("a list that is asked for while an edit is on its way doesn't take the edit back", async () => {
  // Only the date is faked, so real timers keep running. Ten minutes on, the five-minute limit no
  // longer holds back the second load.
  vi.useFakeTimers({ toFake: ["Date"] });
  let save = () => {};
  const store = open({
    listChatAgents: async () => [agent("a")],
    updateChatAgent: () => new Promise<void>((resolve) => (save = resolve)),
  });
  await store.load();
  vi.setSystemTime(Date.now() + 600_000);
  const saved = store.changeCustomAgent("a", { name: "New" });
  // The service still answers "a" here, but an agent with an unsaved edit is left out of what the
  // list replaces.
  await store.load();
  save();
  await saved;
  expect(namesOf(store)).toEqual(["New"]);
});

test("windows that change different fields of an agent keep each other's, and one that is refused takes back no other", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  let stored = agent("a");
  const backend = {
    listChatAgents: async () => [stored],
    updateChatAgent: async (changes: Partial<ChatAgent>) => {
      if (changes.name === "") throw new Error("refused");
      stored = { ...stored, ...changes };
    },
  };
  const [first, second] = [open(backend), open(backend)];
  await Promise.all([first.load(), second.load()]);
  await first.changeCustomAgent("a", { prompt: "Ours" });
  // Not awaited, so the next edit is queued while this one is still pending.
  const refused = second.changeCustomAgent("a", { name: "" });
  await Promise.allSettled([refused, second.changeCustomAgent("a", { description: "Theirs" })]);
  expect(stored).toEqual(agent("a", { prompt: "Ours", description: "Theirs" }));
  // The stub brings no getChatAgent, so the accepted edit is laid on what this store had loaded,
  // without the other window's prompt.
  expect(second.$.customAgents.peek("a")).toEqual(agent("a", { description: "Theirs" }));
});

test("whoever replaces a text that was changed elsewhere since they began is told it, and lists hold what both have added", async () => {
  let stored = agent("a", { prompt: "Old", chatTools: ["maps", "news"] });
  const backend = {
    listChatAgents: async () => [stored],
    getChatAgent: async () => stored,
    updateChatAgent: async (changes: Partial<ChatAgent>) => void (stored = { ...stored, ...changes }),
  };
  const [first, second] = [open(backend), open(backend)];
  await Promise.all([first.load(), second.load()]);
  // "Old" is what the user saw when they began to write.
  second.edits.write("a", "prompt", "Theirs", "Old");
  await first.edits.save("a", "prompt", "Ours");
  await first.changeCustomAgent("a", { chatTools: ["maps", "weather"], name: "Guide" });
  // Only the difference from the known list is applied: "mail" is added to the newest "maps" and
  // "weather", and "news", removed by the first window, doesn't return.
  await second.changeCustomAgent("a", { chatTools: ["maps", "news", "mail"] });
  // The edit before has already brought "Ours" into this store, so only the remembered "Old"
  // reveals that the prompt was changed in between.
  await second.edits.save("a", "prompt", "Theirs");
  expect(stored).toMatchObject({ name: "Guide", prompt: "Theirs", chatTools: ["maps", "weather", "mail"] });
  expect(second.$.customAgents.peek("a")).toEqual(stored);
  const told = [first, second].map(({ edits }) => edits.replaced$("a", "prompt").value);
  // The first window found "Old" as it knew it and so replaced nobody's text.
  expect(told).toEqual([undefined, "Ours"]);
});
