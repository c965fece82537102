import { withHidden } from "#/base/answers";
import { observe, type Readable } from "#/base/cell";
import { withoutUnseen } from "#/base/foreign-text/without-hidden";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import type { ReadableMap } from "#/base/reactive-map";
import { singleFlight } from "#/base/single-flight";
import { generateUuid } from "#/base/uuid";
import type { AiOptions } from "#/contracts/chat-socket";
import { ConnectionError } from "#/pages/client/connection-error";
import type { RequestFrame } from "#/pages/client/frame-queue";
import { type ConversationDetail, PLACEHOLDER_CONVERSATION_TITLE } from "#/pages/client/records/conversation";
import { parseAgentSlashCommand } from "../../agents/agent-slash-command";
import type { ChatBackend } from "../../transport/chat-backend";
import type { ContainerMountPoint } from "../../transport/method-results";
import { CHAT_ABORT_MESSAGES } from "./abort-messages";
import { type ChatMessage, toPlainChatMessage } from "./chat-message";
import { completionErrorText, conversationGoneText } from "./completion-error";
import { type StartCompletionInput, toCompletionInput } from "./completion-input";
import type { ConversationAccess, ConversationOfMessages } from "./conversation-access";
import { generateTitle } from "./conversation-title";
import { ConversationUpdater } from "./conversation-updater";
import { findMessage } from "./live-messages";
import { createLocalUserMessage } from "./local-messages";
import type { StructuredOutputProjectionStore } from "./structured-output-projection-store";
import { answerRequest, type ContinueInput, toAnswerPayload } from "./user-answer";

interface ChatContainerOptions {
  readonly backend: ChatBackend;
  readonly conversations: ConversationAccess;
  /** The language of the interface. */
  readonly lang$: Readable<string>;
  readonly mountPoints$: Readable<readonly ContainerMountPoint[]>;
  readonly figures: StructuredOutputProjectionStore;
  readonly now?: () => number;
  readonly requestFrame?: RequestFrame;
}

/** A request for an answer to a user's message. */
interface Question {
  /** What the log calls it. */
  readonly operation: "Completion" | "Resend message" | "Sub-session input";
  readonly conversationId: string;
  readonly userMessageId: string;
  /** Ends when the service has the conversation. */
  readonly ready: Promise<unknown>;
  readonly request: () => Promise<void>;
}

/** A message that was sent. */
export interface CompletionHandle {
  readonly userMessageId: string;
  /** Ends when the request has ended, whether it succeeded or failed. */
  readonly done: Promise<void>;
}

/** Talks with the agents over one backend: sends what the user says, and keeps up with the replies of all conversations. */
export class ChatContainerStore implements Disposable {
  readonly backend: ChatBackend;
  /** The conversations that are being answered, each with the user's message that the answer is for. */
  readonly processingState$: ReadableMap<string, string>;

  readonly #conversations: ConversationAccess;
  readonly #lang$: Readable<string>;
  readonly #mountPoints$: Readable<readonly ContainerMountPoint[]>;
  readonly #updater: ConversationUpdater;
  /** The user's messages that wait until their conversation is created. */
  readonly #unsent = new Set<string>();
  readonly #bag = new DisposableBag();

  constructor(options: ChatContainerOptions) {
    this.backend = options.backend;
    this.#conversations = options.conversations;
    this.#lang$ = options.lang$;
    this.#mountPoints$ = options.mountPoints$;
    this.#updater = this.#bag.add(new ConversationUpdater(options));
    this.processingState$ = this.#updater.turns.running;
    this.#bag.add(observe(this.#mountPoints$, () => void this.#sendMountPoints()));
    this.#bag.add(
      this.backend.onConversationEvent((event) => {
        if (event.kind === "snapshot") this.#makeUpTitle(event.snapshot.detail);
      }),
    );
  }

  /** Sends a message in its conversation, or in a new one. Answers nothing when it is a command. */
  startCompletion(written: StartCompletionInput, aiOptions: AiOptions): CompletionHandle | undefined {
    const input = { ...written, input: withoutUnseen(written.input) }; // much of it may come from others
    const { displayInput: text = input.input, attachments = [], displayAttachments = true } = input;
    const command = parseAgentSlashCommand(text);
    if (command) {
      // Nothing carries out this command, so what was typed goes back to where it was typed.
      console.info("[ChatContainerStore] Detected slash command", command.type);
      this.#conversations.prefillSender({ text, attachments });
      return undefined;
    }

    this.#updater.flush();
    const { id: conversationId, ready } = this.#conversations.ensureConversation(input.conversationId);
    const { messages, title } = this.#conversations.getConversation(conversationId) ?? {};
    if (title === PLACEHOLDER_CONVERSATION_TITLE) void this.#giveTitle(conversationId, text);

    const userMessageId = generateUuid();
    const { retryOfUserMessageId, retryKind } = input;
    const retry = retryOfUserMessageId ? { retryOfUserMessageId, retryKind } : {};
    const shown = displayAttachments ? attachments : [];
    messages?.push(createLocalUserMessage(userMessageId, text, shown, retry));

    const request = () => {
      const mountPoints = this.#mountPoints$.peek();
      this.#conversations.touchConversation(conversationId);
      return this.backend.completion(
        toCompletionInput(input, { conversationId, userMessageId, aiOptions, mountPoints }),
      );
    };
    const done = this.#ask({ operation: "Completion", conversationId, userMessageId, ready, request });
    return { userMessageId, done };
  }

  /** Says something in a sub-session as soon as `ready` has ended. Answers the id of the message. */
  sayInSubSession(
    conversationId: string,
    written: string,
    ready: Promise<unknown> = Promise.resolve(),
  ): string {
    const text = withoutUnseen(written);
    const userMessageId = `sub-user-${generateUuid()}`;
    this.#updater.flush();
    this.#updater.messagesOf(conversationId)?.push(createLocalUserMessage(userMessageId, text));
    const request = () => this.backend.subSessionInput(conversationId, text, userMessageId);
    void this.#ask({ operation: "Sub-session input", conversationId, userMessageId, ready, request });
    return userMessageId;
  }

  /** Asks for another answer to a message of the open conversation. */
  async resendMessage(userMessageId: string, aiOptions?: AiOptions): Promise<void> {
    this.#updater.flush();
    const { conversationId = "", messages, historyRecord } = this.#openConversation();
    const found = messages && findMessage(messages, userMessageId);
    const userMessage = found && toPlainChatMessage(found);
    if (userMessage?.role !== "user") return;
    const { ready } = this.#conversations.ensureConversation();
    const request = () =>
      this.backend.resendMessage({
        userMessage,
        conversationId,
        historyRecord: withHidden(historyRecord),
        aiOptions,
      });
    await this.#ask({ operation: "Resend message", conversationId, userMessageId, ready, request });
  }

  /** Answers a question that the service has asked in a conversation. Fails when the answer can't be sent. */
  async continue(
    answer: ContinueInput,
    conversationId = this.#conversations.$.current$.peek() ?? "",
  ): Promise<void> {
    this.#updater.flush();
    const messages = this.#updater.messagesOf(conversationId);
    const asked = messages && findRequest(messages.peek(), answer.toolCallId);
    if (!asked) return;
    const { messageId, request: question } = asked;
    const { sentAnswers } = this.#updater;
    sentAnswers.add({ messages, messageId, question, answered: answerRequest(question, answer) });
    this.#updater.refreshOpenWork(conversationId);
    this.#conversations.touchConversation(conversationId);
    try {
      const payload = toAnswerPayload(answer);
      await this.backend.continue({ conversationId, messageId, requestPart: question, payload });
    } catch (error) {
      // The service may have taken the answer all the same, before the connection was lost.
      await this.backend.loadConversation(conversationId).catch(noop);
      this.#updater.flush();
      if (!sentAnswers.takeBack(question.id)) return;
      this.#updater.refreshOpenWork(conversationId);
      throw error;
    }
  }

  /** Stops the answer in a conversation. */
  abort(conversationId = this.#conversations.$.current$.peek() ?? ""): void {
    const userMessageId = this.processingState$.peek(conversationId);
    if (!userMessageId) return;
    const isHeard = this.backend.connected$.peek() && !this.#unsent.has(userMessageId);
    const stopped = isHeard ? "asked" : "here";
    this.#updater.turns.change(userMessageId, { stopped });
    void this.#sendAbort(conversationId, userMessageId);
  }

  /** Lets the service build a subflow from what was said in a conversation. */
  async generateSubFlow(conversationId: string, aiOptions?: AiOptions): Promise<unknown> {
    if (!this.#updater.messagesOf(conversationId))
      throw new Error(`Conversation ${conversationId} not found`);
    return this.backend.generateSubFlow({ conversationId, aiOptions });
  }

  dispose(): void {
    this.#bag.dispose();
  }

  /** Makes a request for an answer. However it ends, the conversation tells. */
  async #ask(question: Question): Promise<void> {
    const { operation, conversationId, userMessageId, ready, request } = question;
    const { turns } = this.#updater;
    const repeat = () => void this.#ask(question);
    const end = turns.begin({ conversationId, userMessageId, repeat });
    this.#updater.refreshOpenWork(conversationId);
    this.#unsent.add(userMessageId);
    try {
      await ready;
      this.#unsent.delete(userMessageId);
      const answered = request();
      // An abort that came before the message meant nothing to the service.
      if (turns.get(userMessageId)?.stopped) void this.#sendAbort(conversationId, userMessageId);
      await answered;
      this.#updater.flush();
      end({ request: "answered" });
    } catch (error) {
      const isSent = !this.#unsent.delete(userMessageId);
      if (this.#bag.disposed) return;
      console.error(`${operation} failed:`, error);
      this.#updater.flush();
      const isWanted = turns.get(userMessageId)?.stopped || (error as Error).name === "AbortError";
      const isCutOff = isSent && error instanceof ConnectionError;
      end({
        request: isWanted ? "answered" : isCutOff ? "cutOff" : "refused",
        failure: completionErrorText(error, this.#lang$.peek()),
      });
      if (isWanted || isCutOff || !isSent) return;
      // Another window may have deleted the conversation, which the service tells in words of its own.
      void this.backend.loadConversation(conversationId).then((isThere) => {
        if (!isThere) end({ request: "refused", failure: conversationGoneText(this.#lang$.peek()) });
      }, noop);
    }
  }

  async #sendAbort(conversationId: string, userMessageId: string): Promise<void> {
    const { user: reason } = CHAT_ABORT_MESSAGES;
    try {
      if (this.#conversations.getConversation(conversationId)?.subSessionMode) {
        await this.backend.subSessionAbort(conversationId, reason);
      } else await this.backend.abort(userMessageId, reason);
    } catch (error) {
      console.warn("[ChatContainerStore] the reply was not stopped", error);
    }
  }

  /** The page that began a conversation may have ended before there was a title. */
  #makeUpTitle({ conversation, messages }: ConversationDetail): void {
    const { conversationId, parentConversationId } = conversation;
    const { title } = this.#conversations.getConversation(conversationId) ?? {};
    if (title !== PLACEHOLDER_CONVERSATION_TITLE || parentConversationId) return;
    const text = messages
      .find(({ role }) => role === "user")
      ?.parts.flatMap((part) => (part.kind === "text" ? part.text : []))
      .join("\n");
    if (text) void this.#giveTitle(conversationId, text);
  }

  readonly #giveTitle = singleFlight(async (conversationId: string, message: string): Promise<void> => {
    const title = await generateTitle(this.backend, message, this.#lang$.peek());
    if (!this.#bag.disposed) this.#conversations.updateConversationProperty(conversationId, { title });
  });

  async #sendMountPoints(): Promise<void> {
    try {
      await this.backend.setMountPoints([...this.#mountPoints$.peek()]);
    } catch (error) {
      console.warn("[ChatContainerStore] the mount points were not sent", error);
    }
  }

  #openConversation(): Partial<ConversationOfMessages> & { readonly conversationId?: string } {
    const conversationId = this.#conversations.$.current$.peek();
    const conversation = conversationId && this.#conversations.getConversation(conversationId);
    return conversation ? { ...conversation, conversationId } : {};
  }
}

/** The newest question with this id, and the reply that asks it. */
function findRequest(messages: readonly ChatMessage[], requestId: string) {
  const requestOf = ({ parts$ }: ChatMessage) => {
    const part = parts$.peek().findLast((each) => each.kind === "request" && each.id === requestId);
    return part?.kind === "request" ? part : undefined;
  };
  const reply = messages.findLast((message) => requestOf(message) !== undefined);
  const request = reply && requestOf(reply);
  return request && { messageId: reply.id, request };
}
