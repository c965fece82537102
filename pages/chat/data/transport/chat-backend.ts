import type { Readable } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";
import type { ChatMethodParams, ChatNotificationParams } from "#/contracts/chat-socket";
import type { ConversationDetail } from "#/pages/client/records/conversation";
import type { ChatDataOperations } from "./data-operations";
import type { MethodResult, ReplayedRange } from "./method-results";
import type { StreamedEvent } from "./stream-events";

/** The one way from the chat's stores to the service. */
export interface ChatBackend extends ChatDataOperations, ConversationStreams {
  /** Ends when the turn has ended. A `ConnectionError` leaves open whether it goes on. */
  completion(input: ChatMethodParams<"chat.completion">): Promise<void>;
  /** Ends when the turn has ended. */
  resendMessage(params: ChatMethodParams<"chat.resendMessage">): Promise<void>;
  continue(params: ChatMethodParams<"chat.continue">): Promise<void>;
  /** Stops the answer to a user's message. Without a connection it is sent as soon as there is one again. */
  abort(messageId: string, abortMessage: string): Promise<void>;

  generateText(params: ChatMethodParams<"chat.generateText">): Promise<string>;
  setMountPoints(mountPoints: MethodResult<"chat.getMountPoints">): Promise<void>;
  getMountPoints(): Promise<MethodResult<"chat.getMountPoints"> | null>;
  refreshAllPackages(): Promise<void>;
  installPackage(packageName: string): Promise<void>;
  preloadSkills(): Promise<MethodResult<"chat.preloadSkills">>;
  downloadSkillPackage(params: unknown): Promise<unknown>;
  unloadExternalSkills(
    conversationId: string,
    unloadParams: unknown,
  ): Promise<MethodResult<"chat.unloadExternalSkills">>;

  generateSubFlow(params: ChatMethodParams<"chat.generateSubFlow">): Promise<unknown>;
  createSubSession(
    params: ChatMethodParams<"chat.createSubSession">,
  ): Promise<MethodResult<"chat.createSubSession">>;
  destroySubSession(conversationId: string): Promise<void>;
  /** Ends when the turn has ended. */
  subSessionInput(conversationId: string, content: string, userMessageId: string): Promise<void>;
  subSessionAbort(conversationId: string, abortMessage?: string): Promise<void>;
  syncPlotlySubSessionFigure(params: ChatMethodParams<"chat.syncPlotlySubSessionFigure">): Promise<void>;

  onProjectFilesUpdated(listener: (update: ChatNotificationParams<"projectFilesUpdated">) => void): Dispose;
}

/** How conversations reach the stores: as snapshots and, from there, event by event. */
interface ConversationStreams {
  /** False while there is no connection to the service, or none that has answered yet. */
  readonly connected$: Readable<boolean>;
  /** After each connection, when what was missed has been asked for. */
  onConnected(listener: () => void): Dispose;

  /**
   * All that happens to the conversations that were loaded or created here, in order. What a disconnection, a gap or a
   * reload of the page has cut out comes by itself, as a snapshot to merge.
   */
  onConversationEvent(listener: (event: ConversationEvent) => void): Dispose;
  /**
   * Fetches a conversation. It comes as a "snapshot" event before this ends, and from then on its events are passed on.
   * Answers false when the service has no such conversation, and fails when it can't be asked.
   */
  loadConversation(conversationId: string): Promise<boolean>;

  /** Tells which conversation is open: its events are logged on this machine, and it is repaired first. */
  setWalActiveConversation(conversationId: string | undefined): void;
  /** Asks the service to send a conversation's events to this client, those since the last one received included. */
  resumeConversationBinding(conversationId: string): Promise<void>;
}

export type ConversationEvent =
  | StreamedEvent
  /** The stored conversation, for `mergeConversation`. Whoever neither holds nor awaits this conversation ignores it. */
  | { readonly kind: "snapshot"; readonly conversationId: string; readonly snapshot: ConversationSnapshot }
  /** How far the service is with the conversation's turns. It comes after the messages that belong to it. */
  | { readonly kind: "turn"; readonly conversationId: string; readonly news: TurnNews };

/** Whether a reply is being written, and to which message. */
export type TurnNews = Pick<
  ReplayedRange,
  "streamState" | "activeUserMessageId" | "lastCompletedUserMessageId"
>;

/** A conversation as it is stored, and what the stream has told that the stored form may lack. */
export interface ConversationSnapshot {
  readonly detail: ConversationDetail;
  /** Events that were not passed on, because the conversation wasn't loaded yet. */
  readonly unheard: readonly StreamedEvent[];
  /** All events since the stored form was asked for, heard or not. */
  readonly since: readonly StreamedEvent[];
  /** The reply that the service is writing now. */
  readonly runningReplyId?: string;
}
