/*
 * Turns named operations into procedure calls through the one function it is given. Conversation
 * records are passed on as they come, while agent records go through toChatAgent, so callers get
 * agents in the shape the chat uses. Nothing is kept between calls, and no error is caught here,
 * so failures reach the caller.
 */
import { keepHidden } from "#/base/answers";
import type { Language } from "#/contracts/chat-data/fields";
import type { ProcedureInput } from "#/contracts/chat-data/procedures";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { listAllPaged, listPaged } from "#/pages/client/list-all-paged";
import type { AgentRecord } from "#/pages/client/records/agent";
import { type ChatAgent, toChatAgent } from "./chat-agent";

/**
 * Given as the author of official agents, whose operations therefore take no author parameter.
 */
const officialAuthor = "ZAVIK";

/** What the stores read and write at the chat data service: each operation with its procedure and what it sends. */
export function chatDataOperations(call: CallProcedure) {
  // Takes the promise rather than the record, so an operation can hand over its call directly and
  // a rejection goes through to its caller.
  const agent = async (record: Promise<AgentRecord>, author?: string) => toChatAgent(await record, author);
  const agents = async (answer: Promise<AgentRecord[]>, author?: string) => {
    const records = await answer;
    // Mapping makes a new array, so the records are handed along for keepHidden to relate the new
    // list to the answer it came from.
    return keepHidden(
      records.map((record) => toChatAgent(record, author)),
      records,
    );
  };

  return {
    /** Page by page, the newest first. */
    listConversations: () =>
      listPaged(
        (page) => call("listConversations", page),
        ({ conversationId }) => conversationId,
      ),
    listChildConversations: (parentConversationId: string) =>
      call("listChildConversations", { parentConversationId }),
    listFavoriteConversations: () => call("listFavoriteConversations", {}),
    getConversation: (conversationId: string) => call("getConversation", { conversationId }),
    // The spread makes a shallow copy, so the object handed to call isn't the caller's own.
    createConversation: (input: ProcedureInput<"createConversation">) =>
      call("createConversation", { ...input }),
    updateConversation: (input: ProcedureInput<"updateConversation">) => call("updateConversation", input),
    favoriteConversation: (conversationId: string) => call("favoriteConversation", { conversationId }),
    unfavoriteConversation: (conversationId: string) => call("unfavoriteConversation", { conversationId }),
    // Awaited without a return, so the caller learns when it is done or has failed, but doesn't
    // get the procedure's answer.
    deleteConversation: async (conversationId: string) => {
      await call("deleteConversation", { conversationId });
    },
    appendMessage: async (
      conversationId: string,
      message: ProcedureInput<"appendMessage">["message"],
    ): Promise<void> => {
      await call("appendMessage", { conversationId, message });
    },
    appendPart: (input: ProcedureInput<"appendPart">) => call("appendPart", input),
    getStructuredOutput: (storeId: string, outputId: string) =>
      call("getStructuredOutput", { storeId, outputId }),
    getStructuredOutputByFigureId: (storeId: string, figureId: string) =>
      call("getStructuredOutputByFigureId", { storeId, figureId }),

    // All pages are collected into one list before the first agent is converted, with agentId
    // telling the entries apart. Unlike with listConversations, the caller gets nothing until the
    // last page is in.
    listChatAgents: (author?: string) =>
      agents(
        listAllPaged(
          (page) => call("listAgents", page),
          ({ agentId }) => agentId,
        ),
        author,
      ),
    getChatAgent: (agentId: string, author?: string) => agent(call("getAgent", { agentId }), author),
    // The answer may be null or undefined; then the fields that were sent are converted in its
    // place, so the caller gets an agent either way.
    createChatAgent: async (fields: ChatAgent, author?: string) =>
      toChatAgent((await call("createAgent", fields)) ?? fields, author),
    // The id only says which agent is meant and is kept out of the changes: { agentId: "a", x: 1 }
    // is sent as { agentId: "a", updates: { x: 1 } }.
    updateChatAgent: async ({
      agentId,
      ...updates
    }: Partial<ChatAgent> & Pick<ChatAgent, "agentId">): Promise<void> => {
      await call("updateAgent", { agentId, updates });
    },
    deleteChatAgent: async (agentId: string): Promise<void> => {
      await call("deleteAgent", { agentId });
    },
    listPinnedChatAgents: async () => (await call("listPinnedAgents", {})).agentIds,
    // Sends the list as given; no comparison with the earlier pins is made here.
    setPinnedChatAgents: async (agentIds: string[]) => {
      await call("setPinnedAgents", { agentIds });
    },
    /** Switches an agent off or on for this user. */
    disableChatAgent: async (agentId: string, disabled: boolean) => {
      await call("disableAgent", { agentId, disabled });
    },
    listZavikChatAgents: (lang: Language) => agents(call("listOfficialAgents", { lang }), officialAuthor),
    getZavikChatAgent: (agentId: string) => agent(call("getOfficialAgent", { agentId }), officialAuthor),
    getPublicChatAgent: (agentId: string, author?: string) =>
      agent(call("getPublicAgent", { agentId }), author),
    forkChatAgent: (sourceAgentId: string, newAgentId: string, author?: string) =>
      agent(call("forkAgent", { sourceAgentId, newAgentId }), author),
    syncUpstreamChatAgent: (agentId: string, author?: string) =>
      agent(call("syncUpstreamAgent", { agentId }), author),
    listPublicChatAgents: (query: ProcedureInput<"listPublicAgents"> = {}, author?: string) =>
      agents(call("listPublicAgents", query), author),
  };
}

/**
 * Derived from the factory, so a new or changed operation shows up in the type without a second
 * declaration.
 */
export type ChatDataOperations = ReturnType<typeof chatDataOperations>;
