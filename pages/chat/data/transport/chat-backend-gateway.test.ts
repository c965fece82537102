import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { sleep } from "#/base/sleep";
import type { StreamCursor } from "#/contracts/chat-socket";
import { sessionEvents } from "#/pages/client/authorized-fetch";
import { replaceDeployment } from "#/pages/client/deployment";
import { RequestError } from "#/pages/client/request-error";
import { createChatBackend } from "./chat-backend-gateway";
import { TestSockets } from "./test-socket";

let service: TestSockets;
let backend: ReturnType<typeof createChatBackend>;
/**
 * Held outside `openBackend`, so that a second backend in the same test finds the session and
 * cursors of the first.
 */
let sessionStorage: MemoryStorage;
let isSignedIn: boolean;
/**
 * How often an address was asked for, which shows attempts to connect that never reach a socket.
 */
let routed: number;
/**
 * Called with the procedure's name first, so this one mock answers reading and creating alike.
 */
const fetchConversation = vi.fn();
const conversation = { conversationId: "c", userId: "ann", chatTools: [], createdAt: 1, updatedAt: 1 };
const PROD = { podAllocatorURL: "http://pods/route", chatRouterWsURL: "ws://router/ws", bridgeHostname: "" };

beforeEach(async () => {
  vi.useFakeTimers();
  for (const level of ["info", "warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
  replaceDeployment({ endpoints: { PROD } });
  fetchConversation.mockReset().mockResolvedValue({ conversation, messages: [] });
  service = new TestSockets();
  // The gateway counts as connected only after resuming has ended, so this answer is in place
  // before the backend opens.
  service.answers.set("chat.resumeStream", () => ({ replayed: [] }));
  sessionStorage = new MemoryStorage();
  isSignedIn = true;
  routed = 0;
  backend = openBackend();
  backend.setWalActiveConversation("c");
  // Not awaited, because the work may depend on fake time that only the next line moves.
  void backend.loadConversation("c");
  await vi.advanceTimersByTimeAsync(100);
});
// Disposes whatever the variable holds at the end. A test that opens another backend has to
// dispose the earlier one itself.
afterEach(() => {
  backend.dispose();
});

function openBackend() {
  return createChatBackend("ann", fetchConversation, {
    openSocket: service.open,
    // Reads `isSignedIn` at each call, so a test can sign the user out while the backend lives.
    fetch: async () => {
      routed++;
      return Response.json({ data: "pod-7" }, { status: isSignedIn ? 200 : 401 });
    },
    localStorage: new MemoryStorage(),
    sessionStorage,
  });
}

const parts = {
  text: { kind: "text", text: "Hi" },
  error: { kind: "error", errorText: "It failed" },
  complete: { kind: "complete", reason: "normal" },
};

/**
 * Pushes one part over the current socket, as the service would. All parts belong to the message
 * "r", and `seq` is the place in the conversation's stream.
 */
function tell(seq: number, kind: keyof typeof parts = "text", conversationId = "c"): void {
  const part = parts[kind];
  const data = { messageId: "r", part };
  const meta = { seq, eventId: `event-${seq}`, emittedAt: 1 };
  service.current.tell({ method: "part", params: { conversationId, data, meta } });
}

/**
 * A function, since `throw` is a statement and couldn't stand in the conditional expressions and
 * arrow bodies that use it.
 */
function refuse(message: string): never {
  throw new Error(message);
}

/**
 * Counts from the start of the test, setup included, so tests that care about a later span take
 * the difference of two counts.
 */
function countOf(method: string): number {
  return service.asked.filter((request) => request.method === method).length;
}

// Events 0 and 1 leave the cursor at 1. Disposing saves it without waiting for a timer, and the
// second backend asks to go on after 1. The equal address shows that the session id was kept too.
test("a page that is loaded anew keeps its session, and goes on where it stopped", async () => {
  tell(0);
  tell(1);
  const { url } = service.current;
  expect(url).toMatch(/^ws:\/\/router\/ws\?pod=pod-7&sessionId=[-\da-f]{36}$/);
  backend.dispose();
  backend = openBackend();
  await vi.advanceTimersByTimeAsync(100);
  expect(service.current.url).toBe(url);
  // The last such request is taken, as the first backend may have asked as well.
  const { cursors } = service.asked.findLast(({ method }) => method === "chat.resumeStream")!.params as {
    cursors: StreamCursor[];
  };
  expect(cursors).toEqual([{ conversationId: "c", lastSeq: 1 }]);
});

// `asked` holds the number of resume requests after each of two breaks. With two passing failures
// the first break costs 3, two refusals and the answer that succeeds, and the second costs 1. A
// service without the method is asked once and not again on the next connection.
test.each([
  { name: "passing failures", failures: ["Redis is temporarily unavailable", "Timeout"], asked: [3, 1] },
  { name: "a lasting failure", failures: ["Broken"], asked: [3, 1], fetched: 1 },
  { name: "a user who is signed out", failures: ["UNAUTHORIZED"], asked: [1, 1] },
  { name: "a service that can't resume", failures: ["Method not found"], asked: [1, 0] },
])("resuming meets $name", async ({ failures, asked, fetched = 0 }) => {
  tell(0);
  const left = [...failures];
  service.answers.set("chat.resumeStream", () =>
    left.length > 0 ? refuse(left.shift()!) : { replayed: [] },
  );
  // Forgets the calls made during setup but keeps the resolved value, which `mockReset` would
  // drop.
  fetchConversation.mockClear();
  const counts = [];
  for (const _ of asked) {
    const before = countOf("chat.resumeStream");
    service.current.break();
    // Longer than the reconnection delay of 3000 ms, which leaves time for repeated requests over
    // the new connection.
    await vi.advanceTimersByTimeAsync(5000);
    counts.push(countOf("chat.resumeStream") - before);
  }
  expect([counts, fetchConversation.mock.calls.length]).toEqual([asked, fetched]);
});

// A refused acknowledgement isn't lost: after 0 was refused, a single later request names 5, the
// highest number, which covers those before it. Once the method is unknown, event 6 still causes
// the third request and event 7 causes none.
test("what was received is acknowledged, until the service says that it doesn't know how", async () => {
  const acks = () =>
    service.asked
      .filter(({ method }) => method === "chat.ackStream")
      .map(({ params }) => (params as { acks: unknown }).acks);
  service.answers.set("chat.ackStream", () => refuse("Not now"));
  for (let seq = 0; seq < 5; seq++) tell(seq);
  await vi.advanceTimersByTimeAsync(1010);
  expect(acks()).toEqual([[{ conversationId: "c", seq: 0 }]]);
  tell(5, "complete");
  service.answers.set("chat.ackStream", () => null);
  await vi.advanceTimersByTimeAsync(5000);
  expect(acks().slice(1)).toEqual([[{ conversationId: "c", seq: 5 }]]);

  service.answers.set("chat.ackStream", () => refuse("Method not found"));
  tell(6, "complete");
  await vi.advanceTimersByTimeAsync(5000);
  tell(7, "complete");
  await vi.advanceTimersByTimeAsync(5000);
  expect(acks()).toHaveLength(3);
});

// An event whose part can't be read isn't heard, but the conversation is read once more to make up
// for it. A text part with a null text is still a part: it is heard with an empty text, and
// nothing is read again.
test.each([
  { params: { data: { messageId: "r", part: null } }, isRepaired: true },
  { params: { data: null }, isRepaired: true },
  { params: { data: { messageId: "r", part: { kind: "text", text: null } } }, isRepaired: false },
])("after the odd event $params the stream goes on", async ({ params, isRepaired }) => {
  const heard: unknown[] = [];
  backend.onConversationEvent((event) => heard.push(event.kind === "part" ? event.data.part : event.kind));
  tell(0);
  fetchConversation.mockClear();
  // Takes number 1 between 0 and 2, so the stream has no gap and a second read can only come from
  // the odd content.
  service.current.tell({ method: "part", params: { conversationId: "c", ...params, meta: { seq: 1 } } });
  tell(2);
  expect(heard).toEqual([parts.text, ...(isRepaired ? [] : [{ kind: "text", text: "" }]), parts.text]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(fetchConversation).toHaveBeenCalledTimes(isRepaired ? 1 : 0);
});

// Whatever shape the answer has, resuming must come to an end, since the gateway reports itself
// connected only afterwards. The listener is added after the outage, so it hears event 1 alone.
test.each([null, "odd", {}, { replayed: [null] }, { replayed: [{ conversationId: "c", toSeq: "1" }] }])(
  "a lost connection is made up for, though the service answers %j when it is asked to go on",
  async (result) => {
    tell(0);
    service.answers.set("chat.resumeStream", () => result);
    service.current.break();
    await vi.advanceTimersByTimeAsync(10_000);
    const heard: string[] = [];
    backend.onConversationEvent(({ kind }) => heard.push(kind));
    tell(1);
    expect([backend.connected$.peek(), heard]).toEqual([true, ["part"]]);
  },
);

// The first summary goes to "c", which setup made active. With no active conversation the second
// has no owner and is dropped.
test("an event that names no conversation belongs to the open one", () => {
  const heard: string[] = [];
  backend.onConversationEvent(({ conversationId }) => heard.push(conversationId));
  const summary = { method: "summary", params: { data: { history: {} } } };
  service.current.tell(summary);
  backend.setWalActiveConversation(undefined);
  service.current.tell(summary);
  expect(heard).toEqual(["c"]);
});

// Two requests are counted: one under way when the connection broke, and one over the next
// connection. The caller still sees a single result.
test("a reply is stopped even when the connection was lost meanwhile", async () => {
  const stopped = vi.fn();
  void backend.abort("question", "Cancelled by user.").then(stopped);
  await vi.advanceTimersByTimeAsync(100);
  service.current.break();
  service.answers.set("chat.abort", () => null);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([countOf("chat.abort"), stopped.mock.calls.length]).toEqual([2, 1]);
});

// The first read works without a socket and gives a snapshot of 0 messages. Connecting causes a
// second read, whose snapshot holds the 1 message added meanwhile.
test("what was read before there was a connection is read again over it", async () => {
  backend.dispose();
  service.refusesConnections = true;
  backend = openBackend();
  const counts: number[] = [];
  backend.onConversationEvent((event) => {
    if (event.kind === "snapshot") counts.push(event.snapshot.detail.messages.length);
  });
  await backend.loadConversation("c");
  const common = { conversationId: "c", userId: "ann", parts: [], createdAt: 1, updatedAt: 1 };
  const messages = [{ ...common, messageId: "missed", role: "user" }];
  fetchConversation.mockResolvedValue({ conversation, messages });
  service.refusesConnections = false;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(counts).toEqual([0, 1]);
});

// Until its creation ends after 10,000 ms, reading the conversation gives a 404. The 10,100 ms
// cover both that and the lost connection, and event 0 must then be heard at once.
test("the first answer is heard though nothing could be resumed while its conversation was made", async () => {
  fetchConversation.mockImplementation(async (name) => {
    if (name === "getConversation") throw new RequestError("There is none", 404);
    await sleep(10_000);
    fetchConversation.mockResolvedValue({ conversation, messages: [] });
    return { conversation, messages: [] };
  });
  void backend.createConversation({ conversationId: "new", title: "···" });
  service.answers.set("chat.resumeStream", () => refuse("Broken"));
  service.current.break();
  await vi.advanceTimersByTimeAsync(10_100);
  const heard: string[] = [];
  backend.onConversationEvent(({ kind, conversationId }) => heard.push(`${kind} of ${conversationId}`));
  tell(0, "text", "new");
  expect(heard).toEqual(["part of new"]);
});

// Event 5 arrives 50 ms into a read that takes 100 ms. As resuming is refused, only a second read
// can bring what came before it, hence two calls.
test("what was said after an opened conversation was read, and before its first event came, isn't missed", async () => {
  service.answers.set("chat.resumeStream", () => refuse("Broken"));
  fetchConversation.mockClear().mockImplementationOnce(async () => {
    await sleep(100);
    return { conversation, messages: [] };
  });
  void backend.loadConversation("other");
  await vi.advanceTimersByTimeAsync(50);
  tell(5, "text", "other");
  await vi.advanceTimersByTimeAsync(5000);
  expect(fetchConversation).toHaveBeenCalledTimes(2);
});

// The rejection applies to one call only, so setup's load has succeeded and the second load fails
// for a conversation already present.
test("a load that fails late takes nothing away from a conversation that is there already", async () => {
  const heard: string[] = [];
  backend.onConversationEvent(({ kind }) => heard.push(kind));
  fetchConversation.mockRejectedValueOnce(new Error("Not now"));
  await expect(backend.loadConversation("c")).rejects.toThrow("Not now");
  tell(0);
  expect(heard).toEqual(["part"]);
});

// Twenty seconds cover four silence checks, none of which may take the ended reply for a stalled
// one and read the conversation again.
test("a reply that ended with an error has nothing missing", async () => {
  tell(0);
  tell(1, "error");
  fetchConversation.mockClear();
  service.answers.set("chat.completion", () => null);
  void backend.completion({ conversationId: "c", userMessageId: "question", input: "Hi" });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(fetchConversation).not.toHaveBeenCalled();
});

// Two address requests are expected in ten minutes: the one of setup and the one refused with 401
// after the break. The renewed session connects within 2000 ms, sooner than the usual delay of
// 3000 ms, and event 0 is acknowledged exactly once in spite of the outage.
test("whoever has signed in again is connected again, and isn't asked for it all the time before", async () => {
  service.answers.set("chat.ackStream", () => null);
  tell(0, "complete");
  isSignedIn = false;
  service.current.break();
  await vi.advanceTimersByTimeAsync(600_000);
  expect([backend.connected$.peek(), routed]).toEqual([false, 2]);
  isSignedIn = true;
  sessionEvents.emit("renewed");
  await vi.advanceTimersByTimeAsync(2000);
  expect([backend.connected$.peek(), countOf("chat.ackStream")]).toEqual([true, 1]);
});

test("a window that was in sight all through a long outage is connected when the user turns to it", async () => {
  backend.dispose();
  const page = new EventTarget();
  // Needed only while the backend is built, as that is when it starts listening to the page.
  vi.stubGlobal("window", page);
  backend = openBackend();
  vi.unstubAllGlobals();
  await vi.advanceTimersByTimeAsync(100);
  service.refusesConnections = true;
  service.current.break();
  await vi.advanceTimersByTimeAsync(1_800_000);
  service.refusesConnections = false;
  page.dispatchEvent(new Event("focus"));
  // Far shorter than the 3000 ms between attempts, so it is the focus that brings the connection
  // back.
  await vi.advanceTimersByTimeAsync(100);
  expect(backend.connected$.peek()).toBe(true);
});

// Sixty seconds hold twelve silence checks. Asking for each conversation separately would take at
// least a hundred requests, so fewer than five shows that they share one.
test("one message asks whether something was missed in all of a hundred conversations", async () => {
  service.answers.set("chat.resumeStream", (params) => ({
    replayed: (params as { cursors: StreamCursor[] }).cursors.map(({ conversationId }) => {
      // A range from 0 to -1 is empty: the service knows the conversation and has nothing to
      // replay.
      return { conversationId, fromSeq: 0, toSeq: -1, count: 0 };
    }),
  }));
  for (let left = 100; left > 0; left--) {
    void backend.loadConversation(`c${left}`);
    await vi.advanceTimersByTimeAsync(1000);
  }
  const before = countOf("chat.resumeStream");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(countOf("chat.resumeStream") - before).toBeLessThan(5);
});
