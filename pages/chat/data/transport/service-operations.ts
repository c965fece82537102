import type { ChatBackend } from "./chat-backend";
import type { JsonRpcWebSocketTransport } from "./json-rpc-transport";

interface OperationsOptions {
  readonly request: JsonRpcWebSocketTransport["request"];
  /** Asks again after a reconnection, where the answer was lost or the request itself. */
  readonly requestUntilAnswered: JsonRpcWebSocketTransport["request"];
  /** The service has answered a request for a reply, so that nothing of the reply is still to come. */
  readonly onTurnEnded: (conversationId: string, userMessageId: string) => void;
}

/** A reply may take long. After a reconnection its messages tell how it goes on. */
const longestTurn = { timeoutMs: 3_600_000, reconnectTimeoutMs: 0, urgent: true };

/** What is asked of the chat service over the socket: each operation with its method and what it sends. */
export function serviceOperations({ request, requestUntilAnswered, onTurnEnded }: OperationsOptions) {
  return {
    completion: async (input) => {
      await request("chat.completion", input, longestTurn);
      onTurnEnded(input.conversationId, input.userMessageId);
    },
    resendMessage: async (params) => {
      await request("chat.resendMessage", params, longestTurn);
      onTurnEnded(params.conversationId, params.userMessage.id);
    },
    continue: async (params) => {
      await requestUntilAnswered("chat.continue", params);
    },
    abort: async (messageId, abortMessage) => {
      await requestUntilAnswered("chat.abort", { messageId, abortMessage });
    },

    generateText: (params) => requestUntilAnswered("chat.generateText", params),
    setMountPoints: async (mountPoints) => {
      await request("chat.setMountPoints", { mountPoints });
    },
    getMountPoints: () => request("chat.getMountPoints"),
    refreshAllPackages: async () => {
      await request("chat.refreshAllPackages");
    },
    installPackage: async (packageName) => {
      await request("chat.installPackage", { packageName });
    },
    preloadSkills: () => request("chat.preloadSkills"),
    downloadSkillPackage: (params) => request("chat.downloadSkillPackage", params),
    unloadExternalSkills: (conversationId, unloadParams) =>
      request("chat.unloadExternalSkills", { conversationId, unloadParams }),

    generateSubFlow: (params) => request("chat.generateSubFlow", params),
    createSubSession: (params) => request("chat.createSubSession", params),
    destroySubSession: async (conversationId) => {
      await request("chat.destroySubSession", { conversationId });
    },
    subSessionInput: async (conversationId, content, userMessageId) => {
      const input = { conversationId, content, userMessageId };
      await request("chat.subSessionInput", input, { ...longestTurn, reconnectTimeoutMs: 180_000 });
      onTurnEnded(conversationId, userMessageId);
    },
    subSessionAbort: async (conversationId, abortMessage) => {
      await request("chat.subSessionAbort", { conversationId, abortMessage });
    },
    syncPlotlySubSessionFigure: async (params) => {
      await request("chat.syncPlotlySubSessionFigure", params);
    },
  } satisfies Partial<ChatBackend>;
}
