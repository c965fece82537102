/*
 * Plays both sides of a chat against one store: the tests send, stop and answer as the user, and
 * tell events or settle requests as the service. What is told shows once a frame is drawn, while
 * promises and timers move only when the fake clock is advanced. So most tests go from asking to
 * telling, then to a frame or a tick, and at last read the lines, the requests or the running
 * state. The last ones bound the work that large batches take.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { countWork } from "#/base/count-work";
import { ConnectionError } from "#/pages/client/connection-error";
import { TestChat } from "./test-chat";

let chat: TestChat;
// Timers are faked before the store is made, so that none it starts is a real one.
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockImplementation(() => {});
  chat = new TestChat();
});
afterEach(() => {
  chat.store.dispose();
});

/** Sends a message and lets the service begin a reply to it. */
async function ask(input: string, replyId = "reply") {
  // A command gives no turn but undefined, so only plain messages may be passed here.
  const { userMessageId, done } = chat.store.startCompletion({ input }, {})!;
  // Lets waiting promises go on, so that the request can have left before a test settles it.
  await vi.advanceTimersByTimeAsync(0);
  return {
    userMessageId,
    done,
    // Tells the question under the id that it was sent with, so it takes the place of the one
    // shown and doesn't stand there twice.
    confirm: () =>
      chat.tell("message", {
        id: userMessageId,
        role: "user",
        metadata: { turnId: 0 },
        parts: [{ kind: "text", text: input }],
      }),
    // The empty text has to come before any delta: more text for a part that isn't there is
    // dropped.
    begin: () => {
      chat.tell("message", { id: replyId, role: "assistant", userMessageId });
      chat.tellPart(replyId, { kind: "text", id: "t", text: "" });
      chat.drawFrame();
    },
    // Draws no frame, so a test can put several deltas into one.
    say: (delta: string) => chat.tell("delta", { messageId: replyId, partId: "t", kind: "text", delta }),
    end: () => chat.tellPart(replyId, { kind: "complete", reason: "normal" }),
  };
}

const isRunning = () => chat.store.processingState$.peek("c") !== undefined;

test("a reply streams: a token is heard by its own text alone, once a frame", async () => {
  const turn = await ask("Hello");
  turn.confirm();
  turn.begin();
  // These objects are held on to from here: the deltas must change the text inside them, for a
  // reply made anew would leave the subscriptions below silent.
  const [, reply] = chat.conversation.messages.peek();
  const text = reply!.parts$.peek()[0]!;
  const heard: string[] = [];
  const ends = [
    chat.conversation.messages.subscribe(() => heard.push("messages")),
    reply!.parts$.subscribe(() => heard.push("parts")),
    "text$" in text ? text.text$.subscribe((value) => heard.push(value)) : () => {},
  ];

  for (const delta of ["How ", "are ", "you?"]) turn.say(delta);
  expect(heard).toEqual([]);
  chat.drawFrame();
  // Three deltas, one call with the whole text, and nothing from the lists of messages and parts,
  // which didn't change.
  expect(heard).toEqual(["How are you?"]);
  expect(isRunning()).toBe(true);

  turn.end();
  chat.drawFrame();
  expect(isRunning()).toBe(false);
  expect(chat.lines).toEqual(["user: Hello", "assistant: How are you?, complete"]);
  for (const end of ends) end();
});

test.each([
  {
    failure: "refused",
    fail: () => chat.request("completion").fail(new Error("Payment required")),
    shown:
      "CHAT_COMPLETION_PAYMENT_REQUIRED: Your account balance is insufficient. Please recharge and try again.",
  },
  {
    failure: "a conversation that can't be created",
    // A function, so that the promise is rejected only within its test; one made in the table
    // would be rejected with nobody there to handle it.
    ready: () => Promise.reject(new ConnectionError("WebSocket connection failed")),
    // Nothing is left to fail, since the rejected creation ends the turn by itself.
    fail: () => {},
    shown: "CHAT_COMPLETION_INTERRUPTED: Connection was interrupted during completion. Please retry.",
  },
])("what was typed stays, and the error stands behind it: $failure", async ({ ready, fail, shown }) => {
  const earlier = await ask("Earlier");
  earlier.begin();
  earlier.end();
  chat.request("completion").answer();
  if (ready) chat.ready = ready();
  const { done } = await ask("Draw a cat");
  fail();
  await done;
  // The earlier reply reads ", complete" because its empty text is joined with its end by a comma.
  expect(chat.lines).toEqual([
    "user: Earlier",
    "assistant: , complete",
    "user: Draw a cat",
    `assistant: ${shown}`,
  ]);
  expect(isRunning()).toBe(false);
});

test("whoever writes in a conversation that was deleted elsewhere reads that it is gone", async () => {
  const { done } = await ask("Draw a cat");
  chat.request("completion").fail(new Error("JSON-RPC Error -32000: no record c"));
  await done;
  // The failure alone doesn't settle that the conversation is gone. The store asks for it again,
  // and false is the answer that there is none.
  chat.request("loadConversation").answer(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(chat.lines.at(-1)).toMatch(/This chat doesn't exist any more/);
});

test("a lost connection is no failure while the reply goes on, and shows as one only as long as it is", async () => {
  const turn = await ask("Hello");
  turn.begin();
  turn.say("One");
  chat
    .request("completion")
    .fail(new ConnectionError("Connection interrupted while waiting for chat.completion"));
  await turn.done;
  // The request has failed, but the reply had begun and may still go on, so no error is shown yet.
  expect(chat.lines).toEqual(["user: Hello", "assistant: One"]);
  expect(isRunning()).toBe(true);

  // With the clock at three minutes and the timers run for ten seconds more, the silence counts as
  // an interruption.
  chat.now = 180_000;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(isRunning()).toBe(false);
  expect(chat.lines.at(-1)).toMatch("CHAT_COMPLETION_INTERRUPTED");

  // A late delta takes the error away again and continues the same text: "One" and ", two".
  turn.say(", two");
  chat.drawFrame();
  expect(chat.lines).toEqual(["user: Hello", "assistant: One, two"]);
  expect(isRunning()).toBe(true);
});

test("without a connection, stopping ends the turn here, and what still comes doesn't begin it again", async () => {
  const turn = await ask("Hello");
  turn.begin();
  chat.connected$.value = false;
  chat.store.abort();
  expect(isRunning()).toBe(false);
  // The abort is asked for all the same, with the id of the question and not that of the reply.
  expect(chat.request("abort").params).toEqual([turn.userMessageId, "Cancelled by user."]);

  // The text that still comes is shown, but it must not set the turn running again.
  turn.say("More");
  chat.drawFrame();
  expect(isRunning()).toBe(false);
  expect(chat.lines.at(-1)).toBe("assistant: More");
});

test("what is stopped while its conversation is still being created ends at once, and is stopped once it has left", async () => {
  // The promise runs its function at once, so create is the real resolve before anything calls it.
  let create = () => {};
  chat.ready = new Promise<void>((resolve) => (create = resolve));
  await ask("Hello");
  chat.store.abort();
  expect(isRunning()).toBe(false);
  create();
  await vi.advanceTimersByTimeAsync(0);
  // The order matters: the completion leaves first, and the abort that was held back follows it.
  expect(chat.asked.slice(-2).map(({ method }) => method)).toEqual(["completion", "abort"]);
});

test("a question of the service is answered, and comes back when the answer can't be sent", async () => {
  const turn = await ask("Plan a trip");
  turn.begin();
  const request = { kind: "request", id: "r", name: "ask_user_questions" } as const;
  chat.tellPart("reply", request);
  chat.drawFrame();
  // The very object that was told, not a copy; the same check at the end shows that the untouched
  // question is back.
  expect(chat.conversation.askUserQuestionRequest).toBe(request);

  const answered = chat.store.continue({ toolCallId: "r", type: "error", errorText: "User Rejected" });
  // Gone at once, before a frame is drawn or the service has answered.
  expect(chat.conversation.askUserQuestionRequest).toBeUndefined();
  const [, reply] = chat.conversation.messages.peek();
  expect(reply?.parts$.peek().at(-1)).toMatchObject({ done: true, status: "cancelled" });
  expect(chat.request("continue").params).toMatchObject([{ messageId: "reply", requestPart: request }]);

  // The answer lies over its question, whatever the service tells of the reply meanwhile.
  const { userMessageId } = turn;
  // Tells the whole reply anew with the question still open, which would bring it back if the
  // answer had merely been written into the part.
  chat.tell("message", { id: "reply", role: "assistant", userMessageId, parts: [request] });
  chat.drawFrame();
  expect(chat.conversation.askUserQuestionRequest).toBeUndefined();

  chat.request("continue").fail(new Error("Offline"));
  await vi.advanceTimersByTimeAsync(0);
  // The failed answer makes the store load the conversation. As this fails too, the question can
  // only come back because the answer is withdrawn.
  chat.request("loadConversation").fail(new Error("Offline"));
  await expect(answered).rejects.toThrow("Offline");
  expect(chat.conversation.askUserQuestionRequest).toBe(request);
});

test("of two questions at once the other one is asked when one is answered", async () => {
  const turn = await ask("Plan a trip");
  turn.begin();
  for (const id of ["when", "where"]) {
    chat.tellPart("reply", { kind: "request", id, name: "ask_user_questions" });
  }
  chat.drawFrame();
  // The later question is answered first. The search takes the last open one, so it now has to
  // pass over "where" and find "when". Nobody settles this request, so its promise isn't awaited.
  void chat.store.continue({ toolCallId: "where", type: "success" });
  expect(chat.conversation.askUserQuestionRequest?.id).toBe("when");
});

test("a todo list stands until the next message, and what the user has put away doesn't come back", async () => {
  const first = await ask("Plan");
  first.begin();
  const items = [{ id: "1", todoKey: "1", status: "in-progress" as const }];
  chat.tellPart("reply", { kind: "todo-list", id: "l", items });
  chat.drawFrame();
  expect(chat.conversation.todoList).toEqual(items);

  chat.conversation = { ...chat.conversation, todoList: [] };
  // Another part changes the reply without telling the list again, so the list that was put away
  // stays away.
  chat.tellPart("reply", { kind: "request", id: "r", name: "ask_user_questions" });
  chat.drawFrame();
  expect(chat.conversation.todoList).toEqual([]);

  // Equal items in a new array count as a list told anew, and it is shown again.
  chat.tellPart("reply", { kind: "todo-list", id: "l", items: [...items] });
  chat.drawFrame();
  expect(chat.conversation.todoList).toEqual(items);
  await ask("Something else", "second");
  expect(chat.conversation.todoList).toEqual([]);
});

test("the first message gives the conversation its title; a command goes back to the sender", async () => {
  await ask("Write a poem");
  await ask("A short one");
  expect(chat.asked.filter(({ method }) => method === "generateText")).toHaveLength(1);
  // The title has to be found within a fenced block of JSON, not in a bare answer.
  chat.request("generateText").answer('```json\n{ "title": "🪶 A poem" }\n```');
  await vi.advanceTimersByTimeAsync(0);
  expect(chat.conversation.title).toBe("🪶 A poem");

  // The text goes back just as it was typed, with its leading space, and no message is added.
  expect(chat.store.startCompletion({ input: " /create-agent Poet" }, {})).toBeUndefined();
  expect(chat.prefilled).toEqual([{ text: " /create-agent Poet", attachments: [] }]);
  expect(chat.lines).toEqual(["user: Write a poem", "user: A short one"]);
});

test("what is sent before the conversation has loaded stands behind its history", async () => {
  // A conversation that has a title already asks for none, which the last line of the test checks.
  chat.conversation = { ...chat.conversation, title: "Cats" };
  await ask("And dogs?");
  chat.load([
    { messageId: "u", role: "user", metadata: { turnId: 0 }, parts: [{ kind: "text", text: "Cats?" }] },
    {
      messageId: "r",
      role: "assistant",
      metadata: { userMessageId: "u" },
      parts: [{ kind: "text", text: "Yes" }],
    },
  ]);
  // The history and the new question have no message in common, so what only this client has goes
  // last.
  expect(chat.lines).toEqual(["user: Cats?", "assistant: Yes", "user: And dogs?"]);
  expect(() => chat.request("generateText")).toThrow("was not asked");
});

const file = (path: string, display?: "inline") => ({ path, display });

// Two pictures make one attachment with a list, whatever the case of their ending or the query
// behind it. One that is inline, or a file of another kind, separates them all. A file without a
// path is left out, and a single picture makes no list.
test.each([
  { files: [file("/a.PNG?v=1"), file("/b.jpg")], shown: [["/a.PNG?v=1", "/b.jpg"]] },
  { files: [file("/a.png"), file("/b.jpg", "inline")], shown: ["/a.png", "/b.jpg"] },
  { files: [file("/a.png"), file("/b.pdf")], shown: ["/a.png", "/b.pdf"] },
  { files: [{ name: "nowhere" }, file("/a.png")], shown: ["/a.png"] },
])("several pictures stand together, anything else by itself: $shown", ({ files, shown }) => {
  chat.store.startCompletion({ input: "Look", attachments: files }, {});
  const parts = chat.conversation.messages.peek()[0]!.parts$.peek();
  // Leaves out the part with the typed text.
  const attached = parts.flatMap((part) => (part.kind === "attachment" ? [part.content] : []));
  expect(attached.map((each) => (Array.isArray(each) ? each.map(({ path }) => path) : each.path))).toEqual(
    shown,
  );
});

test("thousands of parts that come at once are taken in a moment", () => {
  chat.tell("message", { id: "reply", role: "assistant", userMessageId: "question" });
  const parts = Array.from({ length: 10_000 }, (_, index) => ({ kind: "text" as const, id: `${index}` }));
  for (const { kind, id } of parts) {
    chat.tellPart("reply", { kind, id, text: "1" });
    chat.tell("delta", { messageId: "reply", partId: id, kind, delta: "2" });
  }
  // Counting starts after the events are told, so the limit is for the one frame that takes in all
  // 20,001.
  const workedMs = countWork();
  chat.drawFrame();
  expect(workedMs()).toBeLessThan(1500);
  expect(chat.lines).toEqual([`assistant: ${parts.map(() => "12").join(", ")}`]);
});

test("thousands of messages that come at once, and parts of two replies in turn, are taken in a moment", () => {
  const count = 5000;
  for (let index = 0; index < count; index++) {
    chat.tell("message", { id: `u${index}`, role: "user", metadata: { turnId: index } });
    chat.tell("message", { id: `r${index}`, role: "assistant", userMessageId: `u${index}` });
    for (const reply of ["r0", "r1"]) chat.tellPart(reply, { kind: "text", id: `${index}`, text: "x" });
  }
  const workedMs = countWork();
  chat.drawFrame();
  expect(workedMs()).toBeLessThan(1500);
  const sizes = chat.conversation.messages.peek().map(({ parts$ }) => parts$.peek().length);
  // Reply r1 comes in the second round, so its part from the first is dropped: r0 has 5000 parts
  // and r1 4999. The questions have none, which gives 10000, 0, 5000, 0, 4999, 0.
  expect([sizes.length, ...sizes.slice(0, 5)]).toEqual([2 * count, 0, count, 0, count - 1, 0]);
});

test("thousands of messages that have all changed are taken in a moment", () => {
  const store = (text: string) =>
    chat.load(
      Array.from({ length: 30_000 }, (_, index) => ({
        messageId: `${index}`,
        role: "user",
        parts: [{ kind: "text", text }],
      })),
    );
  store("1");
  const workedMs = countWork();
  // The ids are those of the first load, so each of the 30,000 messages is matched with its former
  // self and replaced.
  store("2");
  expect(workedMs()).toBeLessThan(1500);
  // As a set the lines shrink to one, and a single message left with the old text would add a
  // second.
  expect(new Set(chat.lines)).toEqual(new Set(["user: 2"]));
});
