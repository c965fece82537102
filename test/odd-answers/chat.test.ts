/*
 * Checks that one odd value in an answer costs the chat no more than itself. The first test fills
 * a test cloud with conversations, agents and skills, then runs the uses in the order of their
 * list; each asks for something and hands back what can be seen of it. Some of them change data
 * that others read, so that order matters. It ends by comparing the procedures that were asked for
 * with those that have readers. The second test holds one conversation for each canned reply that
 * is not left out by name, and looks at the messages that remain visible.
 */
import { readdirSync } from "node:fs";
import path from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { cell } from "#/base/cell";
import { isDefined } from "#/base/is-defined";
import { ReactiveList } from "#/base/reactive-list";
import { TestClient } from "#/cloud/chat/test-client";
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
import { procedureReaders } from "#/pages/client/records/procedures";
import { RequestError } from "#/pages/client/request-error";
import { requestUserProfile } from "#/pages/client/user-profile";
import { SpoiltCloud, type Use } from "./spoil-answers";

const operations = chatDataOperations(callProcedure);
/**
 * Later entries win, so the operations that call the cloud replace those of the same name for
 * logged-out users.
 */
const backend = { ...createLoggedOutChatBackend(), ...operations };

const question: ChatPart[] = [
  {
    kind: "attachment",
    content: [{ url: "https://files.test/cat.png", name: "cat.png", type: "image/png" }],
  },
  { kind: "text", text: "What is this?" },
];
/** What a conversation shows: the messages of which something is to be seen. */
async function seeConversation(id: string): Promise<readonly unknown[]> {
  // The conversation is put into a reactive list as a snapshot, and the rows are made from that
  // list. Nothing has arrived live, hence the empty unheard and since. A row without bubbles shows
  // nothing and is left out, so a message that loses all its content is missing from the result.
  const detail = await operations.getConversation(id);
  const messages$ = new ReactiveList<ChatMessage>();
  applySnapshot(messages$, { detail, unheard: [], since: [] });
  const rows$ = createConversationRows({ messages$, answering$: cell(undefined), todoList$: cell([]) });
  return rows$.peek().filter(({ bubbles$ }) => bubbles$.peek().length > 0);
}

const uses: readonly Use[] = [
  {
    name: "the list of conversations",
    see: async () => {
      const listed = [];
      for await (const page of operations.listConversations()) listed.push(...page);
      // Calling trim fails on anything but a string, so a title of the wrong type can't pass
      // unnoticed.
      return listed.map((record) => toConversation(record).title.trim());
    },
  },
  { name: "sub-sessions", see: () => operations.listChildConversations("another") },
  {
    name: "favourites",
    needs: ["items"],
    see: async () =>
      (await operations.listFavoriteConversations()).items.map((record) => toConversation(record)),
  },
  {
    name: "a figure",
    needs: ["outputId", "contract", "payload"],
    see: async () => {
      const reference = { outputId: "plot", contract: "sum" };
      // A figure is reached in two ways, through a reference and through its id. Whatever is
      // undefined is dropped, so it is missing from what is seen.
      const output = await resolveStructuredOutput(
        reference,
        { structuredOutputStoreId: "figures" },
        operations,
      );
      return [output, await operations.getStructuredOutputByFigureId("figures", "plot")].filter(isDefined);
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
      // Loading puts a failure into the state, so it is passed on from here, after the store has
      // been disposed of.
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
      // The store is disposed of even if loading fails, and the failure still reaches the caller.
      await store.load().finally(() => store.dispose());
      return store.$.items$.peek();
    },
  },
  {
    name: "what to begin with",
    see: () => {
      // Without clearing, a later run could get the examples kept from the last one, and the
      // service would not be asked again.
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
    name: "others' agents",
    needs: ["agentId"],
    // The entries are awaited from first to last: the fork makes the agent copy, which the line
    // after it brings up to date.
    see: async () => [
      await operations.getPublicChatAgent("helper"),
      await operations.getZavikChatAgent("image-studio-en"),
      await operations.forkChatAgent("helper", "copy"),
      await operations.syncUpstreamChatAgent("copy"),
    ],
  },
  {
    name: "what becomes of changes",
    // The order counts here, too. The message must be there before a part is added to it, and the
    // conversation and the skill package are deleted only after they have been changed. Choosing
    // built-in skills and pinning an agent give the next two uses something to read.
    see: async () => [
      await operations.updateConversation({ conversationId: "talk", updates: { title: "Dogs" } }),
      await operations.appendMessage("talk", { messageId: "question", role: "user", parts: question }),
      await operations.appendPart({ conversationId: "talk", messageId: "question", parts: question }),
      await operations.unfavoriteConversation("talk"),
      await operations.deleteConversation("talk"),
      await operations.updateChatAgent({ agentId: "helper", name: "Helper" }),
      await operations.disableChatAgent("helper", false),
      await operations.setPinnedChatAgents(["helper"]),
      await operations.deleteChatAgent("copy"),
      await callProcedure("updateSkillPackage", { packageName: "cats", updates: { version: "1.0.1" } }),
      await callProcedure("deleteSkillPackage", { packageName: "cats" }),
      await callProcedure("updateUserConfig", {
        updates: { builtInSkills: { mode: "include", skillNames: ["a"] } },
      }),
    ],
  },
  { name: "the built-in skills", see: async () => [await callProcedure("getUserConfig", {})] },
  { name: "pinned agents", needs: ["agentIds"], see: () => operations.listPinnedChatAgents() },
  {
    name: "who is signed in",
    needs: ["uid"],
    see: async () => {
      const user = await requestUserProfile();
      if (!user) throw new RequestError("The service has refused to tell"); // the page asks to sign in
      return [user.username.length];
    },
  },
  {
    name: "the sign-in of an agent elsewhere",
    needs: ["session_token"],
    see: async () => [sessionTokenTtl((await createFastLoginSessionToken()).expires_in)],
  },
];

test("an odd value in an answer spoils itself, and no page or list", async () => {
  const cloud = await SpoiltCloud.start();
  // Two conversations, so that one is left to see when the other is spoilt. The child made below
  // belongs to the second, under which the sub-sessions are looked for.
  for (const id of ["talk", "another"]) {
    await operations.createConversation({ conversationId: id, title: "Cats", metadata: { timestamp: 1 } });
    await operations.favoriteConversation(id);
  }
  const child = { parentConversationId: "another", subConversationType: "flow" } as const;
  await operations.createConversation({ conversationId: "child", ...child });
  const output = { outputId: "plot", contract: "sum", payload: 5 };
  // Id and contract are those that the use for a figure refers to.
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

  // The next test looks at conversations, and those of workflows and applets at the rest.
  const isOthers = (name: string) => /^getConversation$|Applet|Project/.test(name);
  // A procedure that has a reader but was asked for by no use makes the test fail, so a new one
  // can't be added unnoticed. The pattern leaves out getConversation by its whole name, and any
  // name with Applet or Project in it.
  const forgotten = Object.keys(procedureReaders).filter((name) => !isOthers(name) && !cloud.asked.has(name));
  expect(forgotten).toEqual([]);
});

/**
 * The names come from the folder, read relative to where the tests are started, so a new reply is
 * tried without a change here.
 */
const replies = readdirSync("cloud/chat/replies")
  .map((file) => path.basename(file, ".yaml"))
  .filter((name) => !["long", "payment", "refused"].includes(name)); // one only takes longer, the others say nothing

test("an odd value in a conversation takes no other message with it", async () => {
  const cloud = await SpoiltCloud.start();
  await cloud.cloud.fault("pace", { factor: 1e6 });
  // Each reply gets a client and a conversation of its own, and all of them run at once. The
  // client says the name of the reply it is meant to get. Losses are sought only when every talk
  // has finished.
  const talks = replies.map(async (name) => {
    const client = await TestClient.signIn(cloud.cloud);
    onTestFinished(() => client.close());
    const { conversationId } = client;
    await operations.createConversation({ conversationId, title: name });
    await operations.appendMessage(conversationId, {
      role: "user",
      parts: question,
      metadata: { turnId: 0 },
    });
    await client.say(name);
    return { name, conversationId };
  });
  const losses = [];
  for (const { name, conversationId } of await Promise.all(talks)) {
    // Without these the conversation itself can't be shown, so no other message could remain.
    const needs = ["conversation", "conversation.conversationId", "messages"];
    losses.push(...(await cloud.findLosses({ name, needs, see: () => seeConversation(conversationId) })));
  }
  expect(losses).toEqual([]);
});
