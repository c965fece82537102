/*
 * Builds a chat backend out of a few shared stubs, so that callers can keep to one interface while
 * nobody is signed in. An operation rejects, resolves to an empty value, does nothing, or makes up
 * a record from its arguments. Nothing is kept between calls: a conversation created here is
 * neither listed nor found afterwards.
 */
import { cell } from "#/base/cell";
import { asyncNoop, noop } from "#/base/noop";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import type { ChatBackend } from "./chat-backend";

/** Serves a guest without any service: shows nothing, and refuses what needs an account. */
export function createLoggedOutChatBackend(now: () => number = Date.now): ChatBackend {
  // Fails through the promise and doesn't throw, so callers meet it where they handle any failed
  // request.
  const refuse = () => Promise.reject(new Error("Login required"));
  const nothing = () => Promise.resolve(null);
  const emptyList = () => Promise.resolve([]);
  // Drops the listener, yet still hands back a function, so that unsubscribing works as usual.
  const silent = () => noop;
  // Both times are those of the call, so a second echo of the same id carries a later createdAt.
  const echo = async (conversationId: string): Promise<ConversationRecord> => ({
    conversationId,
    userId: ANONYMOUS_USER_ID,
    chatTools: [],
    createdAt: now(),
    updatedAt: now(),
  });

  return {
    connected$: cell(true),
    onConnected: silent,
    onConversationEvent: silent,
    onProjectFilesUpdated: silent,
    loadConversation: refuse,
    setWalActiveConversation: noop,
    resumeConversationBinding: asyncNoop,

    completion: refuse,
    resendMessage: refuse,
    continue: refuse,
    abort: asyncNoop,
    generateText: async () => "",
    setMountPoints: asyncNoop,
    getMountPoints: nothing,
    refreshAllPackages: asyncNoop,
    installPackage: refuse,
    preloadSkills: async () => ({ status: "ready" }),
    downloadSkillPackage: refuse,
    unloadExternalSkills: async () => ({ unloaded: [], missing: [] }),
    generateSubFlow: refuse,
    createSubSession: refuse,
    destroySubSession: asyncNoop,
    subSessionInput: refuse,
    subSessionAbort: asyncNoop,
    syncPlotlySubSessionFigure: asyncNoop,

    // An empty generator: a loop over it ends at once, without an item.
    async *listConversations() {},
    listChildConversations: emptyList,
    listFavoriteConversations: async () => ({ items: [], hasMore: false }),
    getConversation: refuse,
    // The spread comes first, so that the caller's chatTools replace the empty list of the echo.
    createConversation: async ({ conversationId, agentId, chatTools = [], title, metadata }) => ({
      conversation: { ...(await echo(conversationId)), agentId, chatTools, title, metadata },
      messages: [],
    }),
    updateConversation: ({ conversationId }) => echo(conversationId),
    favoriteConversation: async (id) => ({ ...(await echo(id)), isFavorite: true, favoritedAt: now() }),
    unfavoriteConversation: echo,
    deleteConversation: asyncNoop,
    appendMessage: asyncNoop,
    // Confirms the part with a fresh time but doesn't keep it.
    appendPart: async ({ conversationId, messageId }) => ({ conversationId, messageId, updatedAt: now() }),
    getStructuredOutput: nothing,
    getStructuredOutputByFigureId: nothing,

    listChatAgents: emptyList,
    getChatAgent: refuse,
    createChatAgent: refuse,
    updateChatAgent: refuse,
    deleteChatAgent: asyncNoop,
    listPinnedChatAgents: emptyList,
    setPinnedChatAgents: asyncNoop,
    disableChatAgent: refuse,
    listZavikChatAgents: emptyList,
    getZavikChatAgent: refuse,
    getPublicChatAgent: refuse,
    forkChatAgent: refuse,
    syncUpstreamChatAgent: refuse,
    listPublicChatAgents: emptyList,
  };
}
