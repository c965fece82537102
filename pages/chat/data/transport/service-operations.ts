import type { ChatBackend } from "./chat-backend";
import type { JsonRpcWebSocketTransport } from "./json-rpc-transport";

interface OperationsOptions {
  readonly request: JsonRpcWebSocketTransport["request"];
  /** The service has answered a request for a reply, so that nothing of the reply is still to come. */
  readonly onTurnEnded: (conversationId: string) => void;
}

/** A reply may take long; without a connection it is worth waiting for a while. */
const untilTurnEnds = { timeoutMs: 3_600_000, reconnectTimeoutMs: 180_000 };

/** What is asked of the chat service over the socket: each operation with its method and what it sends. */
export function serviceOperations({ request, onTurnEnded }: OperationsOptions) {
  return {
    completion: async (input) => {
      await request("chat.completion", input, untilTurnEnds);
      onTurnEnded(input.conversationId);
    },
    resendMessage: async (params) => {
      await request("chat.resendMessage", params, untilTurnEnds);
      onTurnEnded(params.conversationId);
    },
    continue: async (params) => {
      await request("chat.continue", params);
    },

    generateText: (params) => request("chat.generateText", params),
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
      await request("chat.subSessionInput", { conversationId, content, userMessageId }, untilTurnEnds);
      onTurnEnded(conversationId);
    },
    subSessionAbort: async (conversationId, abortMessage) => {
      await request("chat.subSessionAbort", { conversationId, abortMessage });
    },
    syncPlotlySubSessionFigure: async (params) => {
      await request("chat.syncPlotlySubSessionFigure", params);
    },
  } satisfies Partial<ChatBackend>;
}
