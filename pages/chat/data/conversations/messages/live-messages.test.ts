/*
 * Checks the functions that change live messages in place. Seeded random events go both through
 * the plain fold and into a ReactiveList, and the two must agree after each step, so the plain
 * records serve as the reference. Fixed cases then cover what that comparison can't see: which
 * objects stay the same when a stored conversation is taken over, that a reply keeps its question,
 * and that images still reach a finished reply. Each test builds its own list, so no state passes
 * between them.
 */
import { expect, test } from "vitest";
import { ReactiveList } from "#/base/reactive-list";
import { seededRandom } from "#/base/seeded-random";
import type { ChatPart } from "#/pages/client/records/part";
import type { PlainChatMessage } from "../../transport/plain-message";
import type { StreamedEvent } from "../../transport/stream-events";
import { applyEvents, inRuns } from "../fold-events";
import { type ChatMessage, toLiveMessage, toPlainChatMessage } from "./chat-message";
import { applyRun, applySnapshot, clearMessages } from "./live-messages";

const conversationId = "c";

// The seed stands in the test's name, so a failing sequence can be run again by its number.
test.each(Array.from({ length: 50 }, (_, seed) => seed))(
  "live messages become what the plain records become, seed %i",
  (seed) => {
    const random = seededRandom(seed);
    const pick = <T>(items: readonly T[]) => items[Math.floor(random() * items.length)]!;
    // Picks a function and then calls it, so random numbers are drawn for the chosen kind alone.
    // The few ids make parts collide often, and "ab" after "a" lets a whole part extend an earlier
    // one.
    const randomPart = (): ChatPart =>
      pick<() => ChatPart>([
        () => ({ kind: "text", id: pick(["1", "2"]), text: pick(["", "a", "ab"]) }),
        () => ({ kind: "thinking", id: "1", text: "hm" }),
        () => ({ kind: "text", text: "no id" }),
        () => ({ kind: "tool-call", id: "1", toolName: "search", status: pick(["running", "complete"]) }),
        () => ({ kind: "error", errorText: "x", ...(random() < 0.8 && { agentId: "a" }) }),
        () => ({ kind: "complete", reason: "normal", ...(random() < 0.5 && { agentId: "a" }) }),
      ])();
    // Three reply ids over many steps make events hit replies that exist, have ended or were
    // cleared. Clearing from "unknown" covers an id that is in no list.
    const randomEvent = (): StreamedEvent => {
      const messageId = pick(["r1", "r2", "r3"]);
      const turn = pick([
        () => ({ kind: "part" as const, data: { messageId, part: randomPart() } }),
        () => ({
          kind: "delta" as const,
          data: {
            messageId,
            partId: pick(["1", "2"]),
            kind: pick(["text", "thinking"] as const),
            delta: "+",
          },
        }),
        () => ({
          kind: "message" as const,
          data: { id: messageId, role: "assistant" as const, userMessageId: "u", parts: [randomPart()] },
        }),
        () => ({ kind: "clearMessages" as const, data: { fromMessageId: pick(["r2", "r3", "unknown"]) } }),
      ]);
      return { conversationId, ...turn() };
    };

    const question: PlainChatMessage = { id: "u", role: "user", metadata: { turnId: 0 }, parts: [] };
    let plain: readonly PlainChatMessage[] = [question];
    const live = new ReactiveList<ChatMessage>([toLiveMessage(question)]);
    for (let step = 0; step < 60; step++) {
      // Half of the steps bring a single event, the others 3 or 9, so that longer runs occur as
      // well.
      const events = Array.from({ length: pick([1, 1, 3, 9]) }, randomEvent);
      // The plain side takes its events one by one while the live side takes whole runs. How
      // events are batched must therefore make no difference to the result.
      for (const event of events) plain = applyEvents(plain, [event]);
      for (const run of inRuns(events)) {
        const [event] = run;
        // Clearing passes on the first event of its run and leaves the rest, so this relies on
        // inRuns putting nothing else into a run that begins with a clear.
        if (event?.kind === "clearMessages") clearMessages(live, event);
        else applyRun(live, run);
      }
      // Comparing after each step shows the first batch that goes wrong, before a later clear
      // could hide the difference.
      expect(live.peek().map(toPlainChatMessage)).toEqual(plain);
    }
  },
);

test("a stored conversation is taken over without touching what is the same already", () => {
  const text = { kind: "text" as const, id: "t", text: "Hello", done: true };
  const end = { kind: "complete" as const, reason: "normal" as const };
  const stored = (messageId: string, parts: ChatPart[], metadata = {}) => ({
    messageId,
    conversationId,
    role: messageId.startsWith("u") ? ("user" as const) : ("assistant" as const),
    userId: "x",
    createdAt: 1,
    updatedAt: 1,
    parts,
    metadata,
  });
  const snapshotOf = (...messages: ReturnType<typeof stored>[]) => {
    const conversation = { conversationId, userId: "x", chatTools: [], createdAt: 1, updatedAt: 1 };
    return { detail: { conversation, messages }, unheard: [], since: [] };
  };

  const live = new ReactiveList<ChatMessage>();
  // A reply that stands before its question, and one that names none.
  const first = [stored("r1", [text, end], { userMessageId: "u1" }), stored("u1", [], { turnId: 0 })];
  // r1 waits for u1 and is put behind it. r2 names no question, so it gets that of the last user
  // message before it, u1.
  applySnapshot(live, snapshotOf(...first, stored("r2", [text])));
  expect(live.peek().map(({ id }) => id)).toEqual(["u1", "r1", "r2"]);
  expect(live.peek()[2]).toMatchObject({ userMessageId: "u1" });

  const former = live.peek();
  const formerParts = former.map(({ parts$ }) => parts$.peek());
  applySnapshot(live, snapshotOf(...first, stored("r2", [text, end])));
  // Even though r2 has gained its end, the list is the same array: a changed message keeps its
  // object, and the change happens inside its parts$.
  expect(live.peek()).toBe(former);
  expect(live.peek().map(({ parts$ }, index) => parts$.peek() === formerParts[index])).toEqual([
    true,
    true,
    false,
  ]);
  // The text part of r2 is the same object although its array was replaced, so whoever holds that
  // part needn't start anew.
  expect(former[2]!.parts$.peek()[0]).toBe(formerParts[2]![0]);
});

test("a reply that is told anew without its question still answers it", () => {
  const live = new ReactiveList([
    toLiveMessage({ id: "r", role: "assistant", userMessageId: "u", parts: [] }),
  ]);
  // The whole message comes without userMessageId and without parts; the question known from
  // before has to survive that.
  applyRun(live, [{ kind: "message", conversationId, data: { id: "r", role: "assistant" } }]);
  expect(live.peek()).toMatchObject([{ userMessageId: "u" }]);
});

test("images come even after the reply has ended, and nothing takes them away again", () => {
  const call = {
    kind: "tool-call",
    id: "i",
    toolName: "connector_execute_action",
    status: "complete",
  } as const;
  const input = { actionId: "merix-api.openai_image_async_submit" };
  const pictures = { images: [{ url: "https://pictures.example/cat.png" }] };
  const end: ChatPart = { kind: "complete", reason: "normal" };
  const live = new ReactiveList([
    toLiveMessage({ id: "r", role: "assistant", userMessageId: "u", parts: [{ ...call, input }, end] }),
  ]);
  // Each call is a run of its own, so a later part meets what the former one has left.
  const tell = (part: ChatPart) =>
    applyRun(live, [{ kind: "part", conversationId, data: { messageId: "r", part } }]);
  const parts = () => live.peek()[0]!.parts$.peek();

  tell({ kind: "text", text: "late" });
  // A running task has neither delivered nor ended, so its news is no late image and the finished
  // reply stays as it was, just as with the text above.
  tell({ ...call, input, output: { status: "running" } });
  expect(parts()).toEqual([{ ...call, input }, end]);
  tell({ ...call, input, output: pictures });
  // A failed task counts as ended, which a finished reply accepts only while it holds no images.
  // Here the pictures have come already, so the failure is dropped.
  tell({ ...call, input, output: { status: "failed" } });
  expect(parts()).toEqual([{ ...call, input, output: pictures }, end]);
});
