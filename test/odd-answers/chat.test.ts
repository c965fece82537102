import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { ReactiveList } from "#/base/reactive-list";
import { toConversation } from "#/pages/chat/data/conversations/conversation";
import type { ChatMessage } from "#/pages/chat/data/conversations/messages/chat-message";
import { applySnapshot } from "#/pages/chat/data/conversations/messages/live-messages";
import { chatDataOperations } from "#/pages/chat/data/transport/data-operations";
import { createConversationRows } from "#/pages/chat/render/conversation-rows";
import { callProcedure } from "#/pages/client/call-procedure";
import type { ChatPart } from "#/pages/client/records/part";
import { SpoiltCloud, type Use } from "./spoil-answers";

const operations = chatDataOperations(callProcedure);
const conversationId = "talk";

const question: ChatPart[] = [
  {
    kind: "attachment",
    content: [{ url: "https://files.test/cat.png", name: "cat.png", type: "image/png" }],
  },
  { kind: "text", text: "What is this?" },
];
const reply: ChatPart[] = [
  { kind: "start" },
  { kind: "thinking", id: "thought", text: "A cat?", done: true },
  {
    kind: "todo-list",
    id: "todos",
    items: [{ id: "1", todoKey: "look", title: "Look", status: "completed" }],
  },
  {
    kind: "tool-call",
    id: "search",
    toolName: "search",
    status: "complete",
    input: { q: "cat" },
    output: [],
  },
  {
    kind: "request",
    id: "request",
    name: "ask_user_questions",
    arguments: { questions: [{ question: "Which one?", header: "Cat", options: [{ label: "Left" }] }] },
    done: true,
    status: "success",
    response: { status: "complete", result: [{ question: "Which one?", answer: ["Left"] }] },
  },
  { kind: "preview", previews: { one: { type: "text", data: "A cat", id: "one" } } },
  { kind: "sub-task-start", id: "helper", description: "Look closer" },
  { kind: "text", id: "inner", text: "It purrs.", agentId: "helper" },
  { kind: "sub-task-complete", id: "helper", reason: "normal" },
  { kind: "deep-research-start", id: "research", researchId: "cats", description: "Cats" },
  {
    kind: "deep-research-part",
    id: "step",
    researchId: "cats",
    partKind: "web-sites",
    status: "complete",
    websites: [{ url: "https://cats.test", title: "Cats" }],
  },
  { kind: "deep-research-complete", id: "end", researchId: "cats", reason: "normal" },
  { kind: "text", id: "text", text: "A cat.", done: true },
  { kind: "complete", reason: "normal" },
];

const uses: readonly Use[] = [
  {
    name: "the list of conversations",
    see: async () =>
      (await operations.listConversations()).map((record) => toConversation(record).title.trim()),
  },
  {
    name: "favourites",
    needs: ["items"],
    see: async () =>
      (await operations.listFavoriteConversations()).items.map((record) => toConversation(record)),
  },
  {
    name: "a conversation",
    needs: ["conversation", "conversation.conversationId", "messages"],
    see: async () => {
      const detail = await operations.getConversation(conversationId);
      const messages$ = new ReactiveList<ChatMessage>();
      applySnapshot(messages$, { detail, unheard: [], since: [] });
      const rows$ = createConversationRows({ messages$, answering$: cell(undefined), todoList$: cell([]) });
      return rows$.peek().filter(({ bubbles$ }) => bubbles$.peek().length > 0);
    },
  },
];

test("an odd value in an answer spoils itself, and no page or list", async () => {
  const cloud = await SpoiltCloud.start();
  for (const id of [conversationId, "another"]) {
    await operations.createConversation({ conversationId: id, title: "Cats", metadata: { timestamp: 1 } });
    await operations.favoriteConversation(id);
  }
  for (const messageId of ["question", "another question"]) {
    await operations.appendMessage(conversationId, {
      messageId,
      role: "user",
      parts: question,
      metadata: { turnId: 1 },
    });
    const metadata = { userMessageId: messageId };
    await operations.appendMessage(conversationId, {
      messageId: `${messageId}'s reply`,
      role: "assistant",
      parts: reply,
      metadata,
    });
  }
  const losses = [];
  for (const use of uses) losses.push(...(await cloud.findLosses(use)));
  expect(losses).toEqual([]);
});
