/*
 * Builds one answer of 5,000 messages as bytes and compares two ways to take it in: with
 * readConversationDetail, and with a function that hands the parsed value on untouched. Both ways
 * decode, parse, apply the snapshot and create the rows, so they differ by the reading alone. The
 * messages come from sampleAnswer with fixed seeds, so every run works on the same text.
 */
import { cell } from "#/base/cell";
import { ReactiveList } from "#/base/reactive-list";
import type { ChatMessage } from "#/pages/chat/data/conversations/messages/chat-message";
import { applySnapshot } from "#/pages/chat/data/conversations/messages/live-messages";
import { createConversationRows } from "#/pages/chat/render/conversation-rows";
import { type ConversationDetail, readConversationDetail } from "#/pages/client/records/conversation";
import type { ChatPart } from "#/pages/client/records/part";
import type { BenchRow } from "./bench-row";
import { compare } from "./compare";
import { sampleAnswer } from "./sample-answer";

/** What it costs to look through a long conversation on its way from the wire to the page, beside taking it as it comes. */
export async function run(): Promise<BenchRow[]> {
  const conversation = { conversationId: "talk" };
  // Encoded once, outside the measured work. Each pass decodes the same bytes again and so gets
  // objects of its own.
  const answer = new TextEncoder().encode(JSON.stringify({ conversation, messages: messages(5_000) }));
  // The first call chooses the reader, the second gives a function, and only the third does the
  // work.
  const takeIn = (read: (value: unknown) => unknown) => () => () => {
    const detail = read(JSON.parse(new TextDecoder().decode(answer))) as ConversationDetail;
    const messages$ = new ReactiveList<ChatMessage>();
    applySnapshot(messages$, { detail, unheard: [], since: [] });
    return createConversationRows({ messages$, answering$: cell(undefined), todoList$: cell([]) }).peek();
  };
  // So few rounds must not begin with code that isn't compiled yet.
  for (let round = 0; round < 10; round++) takeIn(readConversationDetail)()();
  return [
    compare(
      "read an answer of 5,000 messages",
      takeIn(readConversationDetail),
      takeIn((value) => value),
      { rounds: 150, bar: 1.1, share: 0.1 },
    ),
  ];
}

function messages(count: number) {
  const fields = { conversationId: "talk", userId: "ann", createdAt: 1, updatedAt: 1 };
  return Array.from({ length: count }, (_, index) => {
    // Even places are the user's, odd ones are replies. Message 0 has turnId 0, and message 1
    // names "0" as the message that it answers.
    const isReply = index % 2 > 0;
    const metadata = isReply ? { userMessageId: `${index - 1}` } : { turnId: index };
    const parts = isReply ? reply(index) : [{ kind: "text", text: "What else is there to say?" }];
    return { messageId: `${index}`, role: isReply ? "assistant" : "user", metadata, parts, ...fields };
  });
}

function reply(index: number): ChatPart[] {
  // Each reply carries 100 characters of thought and 400 of text, so 2,500 replies hold 1.25
  // million characters. The index serves as the seed.
  return [
    { kind: "start" },
    { kind: "thinking", id: "thought", text: sampleAnswer(100, index), done: true },
    { kind: "tool-call", id: "call", toolName: "search", status: "complete", input: { index }, output: [] },
    { kind: "text", id: "text", text: sampleAnswer(400, index), done: true },
    { kind: "complete", reason: "normal" },
  ];
}
