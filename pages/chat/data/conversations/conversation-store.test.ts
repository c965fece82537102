/*
 * Drives the conversation store through its public methods against an in-process service, and
 * checks what a user would see while answers are late, fail or are out of date. Each test stores
 * records in the service, opens one or more stores on it and compares the store's cells with what
 * is expected. Answers can be held back, so that changes fall between a question and its answer,
 * and the service can be declared down. The log of questions in `asked` shows how often the
 * service was really called; tests empty it before the step they count. The clock is shared by the
 * tests, so they rely on differences in time.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { type Clock, systemClock } from "#/pages/client/clock";
import { createMemoryStore } from "#/pages/client/key-value-store";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import { RequestError } from "#/pages/client/request-error";
import type { ChatAgent } from "../transport/chat-agent";
import { ConversationStore } from "./conversation-store";
import { TestService } from "./test-service";

const opened: ConversationStore[] = [];
// `splice(0)` empties the array while handing out its stores, so that no store is disposed again
// after a later test.
afterEach(() => opened.splice(0).forEach((store) => store.dispose()));

/**
 * Carries on from test to test. Compare it with an earlier reading, not with a fixed number.
 */
let time = 0;
/** Waits for nothing. */
const clock: Clock = {
  now: () => time,
  // The timer fires as soon as the event loop gets to it, whatever `ms` is, and only then does
  // `time` jump by `ms`. Two timers that both fire add up, even if they were set together. A
  // cancelled one adds nothing.
  after(ms, callback) {
    const timer = setTimeout(() => {
      time += ms;
      callback();
    });
    return () => clearTimeout(timer);
  },
};

/**
 * The given options come last in the spread, so a test can replace any default, the backend and
 * the clock included.
 */
function open(
  service: TestService,
  options: Partial<ConstructorParameters<typeof ConversationStore>[0]> = {},
) {
  const store = new ConversationStore({
    userId: "ann",
    backend: service.backend,
    findAgent: () => undefined,
    cache: createMemoryStore(),
    clock,
    ...options,
  });
  // Without this the store would not get the records the service loads: their messages come by
  // this way, not as the result of the question.
  service.onLoaded = (record) => store.applyConversationRecord(record);
  opened.push(store);
  return store;
}

function refresh(store: ConversationStore): Promise<unknown> {
  // Forcing does two things: it gets past the five minutes between refreshes, and it resets
  // `#completeAt`, so that the whole list is fetched instead of the newest page.
  return store.refreshConversations({ force: true });
}

function titlesOf({ $ }: ConversationStore): Record<string, string> {
  return Object.fromEntries([...$.conversations].map(([id, { title }]) => [id, title]));
}

test("a list doesn't undo what has happened here since it was asked for", async () => {
  const service = new TestService();
  for (const id of ["gone", "named", "deleted", "marked"]) service.store(id);
  const store = open(service);
  await refresh(store);
  service.conversations.delete("gone");

  const answer = service.hold();
  // The list is asked for here and answered further down. All changes in between are newer than
  // the question, so the answer must not overwrite them.
  const refreshing = refresh(store);
  const { id } = store.createConversation();
  store.newConversation();
  store.updateConversationProperty("named", { title: "Notes" });
  const changes = [store.deleteConversation("deleted"), store.toggleConversationFavorite("marked", true)];
  answer();
  await Promise.all([refreshing, ...changes]);

  // "gone" leaves, because nothing happened to it here. "deleted" doesn't come back, though it was
  // still stored when the list was asked for.
  expect(titlesOf(store)).toEqual({ named: "Notes", marked: "···", [id]: "···" });
  expect(store.$.favoriteRootConversationIds$.value).toEqual(["marked"]);
});

test("a long list shows page by page, and is asked for as a whole hourly or when the user wants it", async () => {
  const service = new TestService();
  service.pageSize = 2;
  for (const id of ["a", "b", "c"]) service.store(id);
  const store = open(service);
  const ids = () => store.$.rootConversationIds$.value.join("");
  const seen: string[] = [];
  const stop = store.$.rootConversationIds$.subscribe((shown) => seen.push(shown.join("")));
  const comeBackAfter = async (minutes: number) => {
    // Lets the time pass without any timer, then empties the log, so that the number answered
    // counts this refresh alone.
    time += minutes * 60_000;
    service.asked.length = 0;
    await store.refreshConversations();
    return [service.asked.length, ids()];
  };
  await store.refreshConversations();
  // Three conversations make two pages. The synchronization that follows the last page yields the
  // same ids, so subscribers hear nothing more.
  expect(seen).toEqual(["ab", "abc"]);
  stop();

  service.conversations.delete("c");
  service.store("b", { createdAt: 9 });
  // After 1 minute the throttle holds: no question. After 7 the list still counts as complete, so
  // one question gets the newest page: "b" moves up, but "c" stays, since a single page removes
  // nothing. After 67 the hour is over, all pages are read and "c" leaves.
  expect([await comeBackAfter(1), await comeBackAfter(6), await comeBackAfter(60)]).toEqual([
    [0, "abc"],
    [1, "bac"],
    [2, "ba"],
  ]);
  service.conversations.delete("a");
  await refresh(store);
  expect(ids()).toBe("b");
});

test("a new conversation begins with the agent that was chosen, unless it was deleted meanwhile or the conversation is about something else", () => {
  const chosen$ = cell<ChatAgent | undefined>({ agentId: "poet" } as ChatAgent);
  const store = open(new TestService(), { findAgent: () => chosen$.value });
  const agentOfNext = (title?: string) => {
    // Has to be repeated for each conversation, since creating one opens it, and the agent is
    // chosen for the next one while none is open.
    store.newAgentConversation({ agentId: "poet" });
    return store.getConversation(store.createConversation(title).id)!.agentId;
  };
  expect(agentOfNext()).toBe("poet");
  expect(agentOfNext("My workflow")).toBeUndefined();
  // The id "poet" is still chosen, but `findAgent` no longer finds it, so the new conversation
  // gets no agent.
  chosen$.value = undefined;
  expect(agentOfNext()).toBeUndefined();
});

test("a repair of the messages doesn't undo what the user has changed since it was read", async () => {
  const service = new TestService();
  const stored = service.store("c");
  const store = open(service);
  await store.openConversation("c");
  store.addChatTool("maps");
  await store.toggleConversationFavorite("c", true);
  const historyRecord = { structuredOutputStoreId: "figures" };
  // This record knows neither the tool nor the mark. Its `historyRecord` is taken over, while the
  // user's two changes have to survive.
  store.applyConversationRecord({ ...stored, historyRecord });
  expect(store.getConversation("c")).toMatchObject({ chatTools: ["maps"], isFavorite: true, historyRecord });
});

test("what the list lacks leaves, unless it is in use or belongs to one that stays", async () => {
  const service = new TestService();
  for (const id of ["listed", "gone", "open", "answering"]) service.store(id);
  service.store("child", { parentConversationId: "listed" });
  service.store("orphan", { parentConversationId: "gone" });
  // A conversation that is its own parent must neither keep itself in the list nor make the walk
  // through the children endless.
  service.store("own parent", { parentConversationId: "own parent" });
  const store = open(service, { isAnswering: (id) => id === "answering" });
  await refresh(store);
  // The list of roots doesn't contain sub-sessions, so they have to be fetched by parent before
  // the next list can test whether they stay.
  for (const id of ["listed", "gone", "own parent"]) await store.loadChildConversations(id);
  await store.openConversation("open");

  service.conversations.clear();
  service.store("listed");
  service.store("foreign", { userId: "bob" });
  await refresh(store);
  // Listed ones come first, then those that stay for another reason, in their former order.
  // "child" stays with its parent; "orphan" goes along with "gone", which was still known when the
  // list came. "foreign" belongs to another user and is filtered out.
  expect(Object.keys(titlesOf(store))).toEqual(["listed", "open", "answering", "child"]);
  expect(store.$.rootConversationIds$.value).toEqual(["listed", "open", "answering"]);
});

test("the conversations of the last time are there before the service answers, and only this user's", async () => {
  const cache = createMemoryStore<ConversationRecord>();
  const service = new TestService();
  service.store("notes", { title: "Notes" });
  service.store("gone");
  const former = open(service, { cache });
  await refresh(former);
  service.conversations.delete("gone");
  // The second refresh also takes "gone" out of the cache; otherwise the next store would show it
  // again.
  await refresh(former);

  // From here on the service doesn't answer, so whatever the new stores show comes from the cache.
  service.hold();
  const [again, other] = [open(service, { cache }), open(service, { cache, userId: "bob" })];
  void refresh(again);
  void refresh(other);
  await vi.waitFor(() => expect(titlesOf(again)).toEqual({ notes: "Notes" }));
  expect(titlesOf(other)).toEqual({});
});

test("what can't be read of a cached conversation spoils no list, and isn't lost", async () => {
  const odd = {
    conversationId: "odd",
    userId: "ann",
    title: { zh: "笔记" },
    chatTools: ["a", { name: "b" }],
  };
  const cache = createMemoryStore<unknown>();
  await cache.change([
    ["odd", odd],
    ["notes", { conversationId: "notes", userId: "ann", title: "Notes" }],
    ["broken", "?"],
  ]);
  const service = new TestService();
  const answer = service.hold();
  const store = open(service, { cache });
  void refresh(store);
  await vi.waitFor(() => expect(titlesOf(store)).toEqual({ odd: "···", notes: "Notes" }));
  void store.openConversation("odd");
  store.addChatTool("c");
  // The entry that isn't a string can't be shown as a tool, yet it must still be there when the
  // changed tools are written back.
  await vi.waitFor(() =>
    expect(service.conversations.get("odd")?.chatTools).toEqual(["a", "c", { name: "b" }]),
  );
  answer();
});

test.each([
  { isStored: false, creations: 1 },
  { isStored: true, creations: 0 },
])(
  "a failed creation is made up for with the next connection (stored: $isStored)",
  async ({ isStored, creations }) => {
    vi.spyOn(console, "error").mockReturnValue();
    const service = new TestService();
    service.isDown = true;
    const store = open(service);
    const { id, ready } = store.createConversation();
    store.updateConversationProperty(id, { title: "Notes" });
    await expect(ready).rejects.toThrow("The service is down");

    // The creation may have reached the service although it failed here. It must then not be
    // repeated, but the title still has to be saved.
    if (isStored) service.store(id);
    service.asked.length = 0;
    service.connect();
    await vi.waitFor(() => expect(service.conversations.get(id)?.title).toBe("Notes"));
    expect(service.asked.filter((question) => question === "create")).toHaveLength(creations);
  },
);

test("changes are saved one after the other, and what could not be saved is saved later", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const service = new TestService();
  service.store("c");
  const store = open(service);
  await refresh(store);
  service.asked.length = 0;

  const answer = service.hold();
  store.updateConversationProperty("c", { title: "One" });
  // The first save has to be under way before the title changes again. "Two" and "Three" then wait
  // for it, and only the latest is sent.
  await vi.waitFor(() => expect(service.asked).toEqual(["update One"]));
  for (const title of ["Two", "Three"]) store.updateConversationProperty("c", { title });
  answer();
  await vi.waitFor(() => expect(service.asked).toEqual(["update One", "update Three"]));

  service.isDown = true;
  store.updateConversationProperty("c", { title: "Four" });
  await vi.waitFor(() => expect(service.asked).toContain("update Four"));
  // No `connect()` follows: the store has to try again on its own.
  service.isDown = false;
  await vi.waitFor(() => expect(service.conversations.get("c")?.title).toBe("Four"));
});

test("deleting the open conversation opens the first one that stands in the list", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const service = new TestService();
  const store = open(service);
  // Stands first among the conversations, but has a parent, so it must be passed over when the
  // next one to open is sought.
  store.addSubSessionConversation("hidden", { parentConversationId: "elsewhere" });
  for (const id of ["a", "b", "c"]) service.store(id);
  await refresh(store);
  await store.openConversation("a");

  service.isDown = true;
  await expect(store.deleteConversation("a")).rejects.toThrow("The service is down");
  expect(store.$.current$.value).toBe("a");
  service.isDown = false;

  const startedAt = time;
  const deleting = store.deleteConversation("a");
  expect([...store.$.deletingConversations$.value]).toEqual(["a"]);
  // The second call returns at once, because "a" is already being deleted, and sends nothing.
  await Promise.all([deleting, store.deleteConversation("a")]);
  // The deletion itself takes no time on this clock; the 300 are the sleep that keeps it visible.
  expect(time - startedAt).toBe(300);
  // One is the refused attempt above, the other the one that succeeded.
  expect(service.asked.filter((question) => question === "delete")).toHaveLength(2);
  expect(store.$.current$.value).toBe("b");
  expect([...store.$.deletingConversations$.value]).toEqual([]);
});

test("a conversation counts as loading until its messages are there, and is loaded once a connection allows it", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const service = new TestService();
  service.store("c");
  const store = open(service);
  service.isDown = true;
  await store.openConversation("c");
  expect(store.$.conversationLoading$.value).toBe(false);
  expect(store.$.conversationUnavailable$.value).toBe(true);
  expect(store.getConversation("c")).toBeUndefined();

  const answer = service.hold();
  // Keeps the held answer from delivering the record, so that the call below alone ends the
  // loading.
  service.onLoaded = () => {};
  service.connect();
  expect(store.$.conversationLoading$.value).toBe(true);
  store.applyConversationRecord(service.store("c"));
  expect(store.$.conversationLoading$.value).toBe(false);
  expect(store.$.conversationUnavailable$.value).toBe(false);
  answer();
  await store.openConversation("c");
  // The failed attempt and the one upon connecting. Opening it once more loads nothing, since the
  // messages are there.
  expect(service.asked).toEqual(["load", "load"]);
});

test("nothing is said in a conversation whose messages can't be had", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const service = new TestService();
  const store = open(service);
  service.store("c");
  await refresh(store);
  service.isDown = true;
  await store.openConversation("c");
  await expect(store.ensureConversation().ready).rejects.toThrow("Connection interrupted");

  service.isDown = false;
  await store.ensureConversation().ready;
  expect(store.$.conversationUnavailable$.value).toBe(false);
});

test("a conversation that another window has deleted can be deleted and left, but not gone on with", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const service = new TestService();
  const store = open(service);
  for (const id of ["a", "b"]) service.store(id);
  await refresh(store);
  service.conversations.clear();

  await store.openConversation("a");
  expect(store.$.conversationMissing$.value).toBe(true);
  // What is missing can't be continued, so a new conversation is created and opened in its place.
  expect(store.ensureConversation().id).not.toBe("a");
  expect(await store.findConversation("a")).toBe(false);
  // Being unable to ask is not the same as being told there is none: the one rejects, the other
  // answers false.
  service.isDown = true;
  await expect(store.findConversation("a")).rejects.toThrow("The service is down");
  service.isDown = false;

  // A 404 means that the goal is reached already, so the deletion succeeds and the conversation
  // leaves.
  service.backend.deleteConversation = () => Promise.reject(new RequestError("There is none", 404));
  await store.deleteConversation("b");
  expect(store.getConversation("b")).toBeUndefined();
});

test.each([
  { error: new RequestError("Internal error", 500), why: "failing" },
  { error: new TypeError("Failed to fetch"), why: "unanswered" },
])("after ten seconds one is told why a first message has to wait: $why", async ({ error, why }) => {
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockReturnValue();
  const { backend } = new TestService();
  const createConversation = vi.fn(backend.createConversation).mockRejectedValue(error);
  // The system clock is needed here, as the other one would not wait for the timers that are
  // advanced below.
  const store = open(new TestService(), { backend: { ...backend, createConversation }, clock: systemClock });
  const { ready } = store.createConversation();
  const told = [];
  // Reads the cell just before the ten seconds are over and right at their end: 9900 + 100 =
  // 10,000 ms.
  for (const ms of [9900, 100]) {
    await vi.advanceTimersByTimeAsync(ms);
    told.push(store.$.holdUp$.value);
  }
  createConversation.mockImplementation(backend.createConversation);
  // Leaves time for another attempt, which now succeeds, so `ready` resolves and the reason
  // disappears.
  await vi.advanceTimersByTimeAsync(30_000);
  await ready;
  expect([...told, store.$.holdUp$.value]).toEqual([undefined, why, undefined]);
});
