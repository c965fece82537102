import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { isDefined } from "#/base/is-defined";
import { ReactiveList } from "#/base/reactive-list";
import { shownExamples } from "#/pages/chat/data/agents/agent-examples";
import { AgentSearch } from "#/pages/chat/data/agents/agent-search";
import { ChatAgentsStore } from "#/pages/chat/data/agents/chat-agents-store";
import { SkillPackageStore } from "#/pages/chat/data/agents/skill-package-store";
import { toConversation } from "#/pages/chat/data/conversations/conversation";
import type { ChatMessage } from "#/pages/chat/data/conversations/messages/chat-message";
import { applySnapshot } from "#/pages/chat/data/conversations/messages/live-messages";
import { resolveStructuredOutput } from "#/pages/chat/data/conversations/messages/structured-output";
import { createFastLoginSessionToken, sessionTokenTtl } from "#/pages/chat/data/image-guide-token";
import { galleryItems, promptFeed } from "#/pages/chat/data/prompt-gallery";
import { chatDataOperations } from "#/pages/chat/data/transport/data-operations";
import { createLoggedOutChatBackend } from "#/pages/chat/data/transport/logged-out-backend";
import { createConversationRows } from "#/pages/chat/render/conversation-rows";
import { promptExamples } from "#/pages/chat/ui/welcome/prompt-examples";
import { callProcedure } from "#/pages/client/call-procedure";
import { readExamples } from "#/pages/client/records/agent";
import type { ChatPart } from "#/pages/client/records/part";
import { requestUserProfile } from "#/pages/client/user-profile";
import { SpoiltCloud, type Use } from "./spoil-answers";

const operations = chatDataOperations(callProcedure);
const backend = { ...createLoggedOutChatBackend(), ...operations };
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
  {
    name: "a figure",
    needs: ["outputId", "contract", "payload"],
    see: async () => {
      const reference = { outputId: "plot", contract: "sum" };
      const output = await resolveStructuredOutput(
        reference,
        { structuredOutputStoreId: "figures" },
        operations,
      );
      return [output].filter(isDefined);
    },
  },
  {
    name: "the user's agents",
    see: async () => {
      const store = new ChatAgentsStore({ userId: "alex", author: "alex", backend, lang$: cell("en") });
      await store.load();
      const { customAgentList$, customAgentsState$ } = store.$;
      const [agents, state] = [customAgentList$.peek(), customAgentsState$.peek()];
      store.dispose();
      if (state.kind === "failed") throw state.error;
      return agents.map((agent) => shownExamples(readExamples(agent.examples)).length + agent.name.length);
    },
  },
  {
    name: "an agent",
    needs: ["agentId"],
    see: async () => [(await operations.getChatAgent("helper")).startMessages.join()],
  },
  { name: "the marketplace", see: () => operations.listPublicChatAgents({ lang: "en" }) },
  { name: "official agents", see: () => operations.listZavikChatAgents("en") },
  {
    name: "a search for agents",
    needs: ["data"],
    see: async () => {
      const search = new AgentSearch(cell("en"));
      search.setSearchText("a");
      await search.results.reload();
      const [found, state] = [[...search.results.items.$.peek().values()], search.results.$.state$.peek()];
      search.dispose();
      if (state.kind === "failed") throw state.error;
      return found;
    },
  },
  {
    name: "skills",
    see: async () => {
      const store = new SkillPackageStore({ callProcedure });
      await store.load().finally(() => store.dispose());
      return store.$.items$.peek();
    },
  },
  {
    name: "what to begin with",
    see: () => {
      promptExamples.clear();
      return promptExamples.get("en");
    },
  },
  {
    name: "the gallery",
    needs: ["items"],
    see: async () => {
      promptFeed.clear();
      return galleryItems(await promptFeed.get("latest"), "en");
    },
  },
  {
    name: "who is signed in",
    needs: ["uid"],
    see: async () => [(await requestUserProfile())!.username.length],
  },
  {
    name: "the sign-in of an agent elsewhere",
    needs: ["session_token"],
    see: async () => [sessionTokenTtl((await createFastLoginSessionToken()).expires_in)],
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
  const output = { outputId: "plot", contract: "sum", payload: 5 };
  cloud.given.set("getStructuredOutput", output);
  for (const agentId of ["helper", "another"]) {
    const examples = [{ type: "list" as const, key: "cat", title: "A cat", slotValues: { animal: "cat" } }];
    await callProcedure("createAgent", {
      agentId,
      name: "Helper",
      startMessages: ["Hello"],
      examples,
      public: true,
    });
  }
  await callProcedure("createSkillPackage", {
    packageName: "cats",
    version: "1.0.0",
    enabledSkills: ["purr"],
  });
  const losses = [];
  for (const use of uses) losses.push(...(await cloud.findLosses(use)));
  expect(losses).toEqual([]);
});
