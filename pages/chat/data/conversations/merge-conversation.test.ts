/*
 * Checks how a stored conversation is merged into the live one. Small builders make messages and
 * events, and a table sets ours and the stored form against the expected result. One loop turns
 * each row into a snapshot for mergeConversation. The builders rely on each other's ids: events
 * for parts and texts go to re-1, the id that a reply to question 1 gets. Two tests behind the
 * table deal with size and depth.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import type { ChatPart } from "#/pages/client/records/part";
import type { PlainChatMessage } from "../transport/plain-message";
import type { StreamedEvent } from "../transport/stream-events";
import { mergeConversation } from "./merge-conversation";

const conversationId = "c";
const end: ChatPart = { kind: "complete", reason: "normal" };
const image = (id: string, output?: string): ChatPart => ({
  kind: "tool-call",
  id,
  toolName: "draw",
  status: "complete",
  output,
});
/**
 * The id is the one that delta() adds to, so a reply here holds one such text at most.
 */
const text = (value: string): ChatPart => ({ kind: "text", id: "t", text: value });

/**
 * A turnId of -1 makes a question that only this client has: in the first row it stays though the
 * stored form lacks it, while the reply that is missing there goes.
 */
const question = (id: string, turnId = 0): PlainChatMessage => ({
  id,
  role: "user",
  metadata: { turnId },
  parts: [],
});
const reply = (userMessageId: string, ...parts: ChatPart[]): PlainChatMessage => ({
  id: `re-${userMessageId}`,
  role: "assistant",
  userMessageId,
  parts,
});
const delta = (value: string): StreamedEvent => ({
  kind: "delta",
  conversationId,
  data: { messageId: "re-1", partId: "t", kind: "text", delta: value },
});
const part = (told: ChatPart): StreamedEvent => ({
  kind: "part",
  conversationId,
  data: { messageId: "re-1", part: told },
});
const clear = (fromMessageId: string): StreamedEvent => ({
  kind: "clearMessages",
  conversationId,
  data: { fromMessageId },
});
const told = (message: PlainChatMessage): StreamedEvent => ({
  kind: "message",
  conversationId,
  data: { ...message, parts: [...message.parts] },
});

const one = question("1");
const two = question("2");

interface Case {
  readonly name: string;
  readonly ours: PlainChatMessage[];
  readonly stored: PlainChatMessage[];
  /**
   * Applied to ours before the merge; for a message that only the stored form has, they go over
   * that form instead.
   */
  readonly unheard?: StreamedEvent[];
  /**
   * Applied to the stored form, which may hold some of them already.
   */
  readonly since?: StreamedEvent[];
  readonly runningReplyId?: string;
  readonly merged: PlainChatMessage[];
}

/**
 * In the row with the hole the stored text ends in " sat on", which the first two deltas bring
 * again, so only " the mat" is added. Ours doesn't begin with that result and gives way. In the
 * next row ours begins with the stored "The cat", so the longer text stays.
 */
const cases: Case[] = [
  {
    name: "what was removed elsewhere goes, what is only here stays in its place",
    ours: [one, reply("1", end), question("mine", -1), two],
    stored: [one, two],
    merged: [one, question("mine", -1), two],
  },
  {
    name: "the turn that runs may not be stored yet",
    ours: [one, reply("1", end), two, reply("2", text("Hel"))],
    stored: [one, reply("1", end)],
    runningReplyId: "re-2",
    merged: [one, reply("1", end), two, reply("2", text("Hel"))],
  },
  {
    name: "a message that came since is kept, one that was cleared since doesn't come back",
    ours: [two],
    stored: [one, reply("1", end)],
    since: [clear("1"), told(two)],
    merged: [two],
  },
  {
    name: "what had been cleared before it was stored isn't cleared again",
    ours: [two],
    stored: [two],
    since: [told(one), clear("0")],
    merged: [two],
  },
  {
    name: "a text with a hole becomes the stored one and what goes beyond it",
    ours: [one, reply("1", text("The sat on the mat"))],
    stored: [one, reply("1", text("The cat sat on"))],
    since: [delta(" sat"), delta(" on"), delta(" the mat")],
    merged: [one, reply("1", text("The cat sat on the mat"))],
  },
  {
    name: "a text that is longer than the stored one stays",
    ours: [one, reply("1", text("The cat sat"))],
    stored: [one, reply("1", text("The cat"))],
    merged: [one, reply("1", text("The cat sat"))],
  },
  {
    name: "a finished reply never opens again",
    ours: [one, reply("1", text("Done"), end)],
    stored: [one, reply("1", text("Do"))],
    merged: [one, reply("1", text("Done"), end)],
  },
  {
    name: "after a reload the rest of a reply comes from the log, which has forgotten how it began",
    ours: [],
    stored: [one, reply("1", text("Done"))],
    unheard: [part(image("a", "cat"))],
    merged: [one, reply("1", text("Done"), image("a", "cat"))],
  },
  {
    name: "what the log lacks of a reply that it ends comes from the stored form",
    ours: [],
    stored: [one, reply("1", text("Done"))],
    unheard: [told(reply("1")), part(text("")), part(end)],
    merged: [one, reply("1", text("Done"), end)],
  },
  {
    name: "delivered images stay",
    ours: [one, reply("1", image("a", "cat"), image("b", "dog"), end)],
    stored: [one, reply("1", image("a"), end)],
    merged: [one, reply("1", image("a", "cat"), image("b", "dog"), end)],
  },
];

const record = { conversationId, userId: "ann", createdAt: 1, updatedAt: 1 };
/**
 * The way back from plain messages to stored records. A stored reply names its question in its
 * metadata, a plain one in a field of its own.
 */
const detailOf = (stored: readonly PlainChatMessage[]) => {
  const messages = stored.map(({ id, parts, ...message }) => ({
    ...record,
    messageId: id,
    role: message.role,
    parts: [...parts],
    metadata: message.role === "user" ? message.metadata : { userMessageId: message.userMessageId },
  }));
  return { conversation: { ...record, chatTools: [] }, messages };
};

test.each(cases)("$name", ({ ours, stored, unheard = [], since = [], runningReplyId, merged }) => {
  const snapshot = { detail: detailOf(stored), unheard, since, runningReplyId };
  const isDelivery = (part: ChatPart) => part.kind === "tool-call" && part.output !== undefined;
  expect(mergeConversation(ours, snapshot, { isDelivery })).toEqual(merged);
});

test("a reply of thousands of parts is joined at once with what has come of it since", () => {
  const files = Array.from({ length: 20_000 }, (_, index): ChatPart => ({
    kind: "attachment",
    content: { url: `https://a.test/${index}` },
  }));
  const cup = "another cup of tea ".repeat(8);
  // 20,000 deltas of 152 characters make three million to compare with the end of the stored text.
  // Its full stop means that nothing overlaps, so all are added, and trying each length from
  // scratch would take far too long.
  const words = files.map(() => delta(cup));
  // It ends almost as any number of them together does.
  const begun = `${cup.repeat(words.length)}${cup.trim()}.`;
  const workedMs = countWork();
  const [merged] = mergeConversation([], {
    detail: detailOf([reply("1", text(begun), ...files.slice(0, 15_000))]),
    unheard: [],
    since: [...words, ...files.map(part)],
  });
  expect(workedMs()).toBeLessThan(3000);
  // The first 15,000 files come twice, from the stored form and from the events, yet stand once.
  expect(merged!.parts).toEqual([text(begun + cup.repeat(words.length)), ...files]);
});

test("values that are nested more deeply than calls can be hold up no conversation", () => {
  // Two calls give equal values that share no object, so a comparison must go down all 20,000
  // levels instead of stopping at the same reference.
  const deepReply = () => {
    let data: unknown = 1;
    for (let level = 0; level < 20_000; level++) data = [data];
    return reply(
      "1",
      { kind: "preview", previews: { a: { type: "json", data } } },
      image("a", data as string),
    );
  };
  const ours = [deepReply()];
  const detail = detailOf([deepReply()]);
  // Compared outside of expect, so that the matcher gets a mere boolean and doesn't walk through
  // the deep values.
  expect(mergeConversation(ours, { detail, unheard: [], since: [] }) === ours).toBe(true);
});
