import { cell } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";
import { MemoryStorage } from "#/base/memory-storage";
import { noop } from "#/base/noop";
import { ChatStore } from "../chat-store";
import { createChatBackend } from "../transport/chat-backend-gateway";
import { partKey } from "../transport/plain-message";
import { type FaultyService, refusedInput } from "./faulty-service";

/** The chat's part of one window, and what its user remembers of it. */
export class ChatWindow {
  readonly store: ChatStore;
  /** The messages that were sent here, but for those that were stopped. */
  readonly sent = new Map<string, { readonly conversationId: string; readonly isRefused: boolean }>();
  /** The questions of the service that were answered here. */
  readonly answered = new Set<string>();
  /** Those that came back although their answer was on its way. */
  readonly askedAgain: string[] = [];
  /** What had come whole before the page was loaded anew, and was gone then. */
  readonly forgotten: string[] = [];

  #isClosed = false;
  readonly #service: FaultyService;
  readonly #localStorage: MemoryStorage;
  readonly #sessionStorage: MemoryStorage;
  readonly #backend;
  readonly #unsubscribe: Dispose;

  constructor(
    service: FaultyService,
    localStorage = new MemoryStorage(),
    sessionStorage = new MemoryStorage(),
  ) {
    const { openSocket, fetch } = (this.#service = service);
    // A page that has ended asks for nothing more.
    const call = ((...asked) =>
      this.#isClosed ? new Promise(noop) : service.call(...asked)) as typeof service.call;
    this.#localStorage = localStorage;
    this.#sessionStorage = sessionStorage;
    this.#backend = createChatBackend("user", call, { openSocket, fetch, localStorage, sessionStorage });
    this.store = new ChatStore({
      user: { uid: "user", username: "Ann", nickname: "", email: "", url: "" },
      backend: this.#backend,
      callProcedure: call,
      lang$: cell("en"),
      mountPoints$: cell([]),
    });
    const { askUserQuestionRequest$ } = this.store.conversationStore.$;
    this.#unsubscribe = askUserQuestionRequest$.subscribe((question) => {
      // It may come back because the service has refused the answer, which is about to be known here.
      setTimeout(() => {
        if (question && question === askUserQuestionRequest$.peek() && this.answered.has(question.id)) {
          this.askedAgain.push(question.id);
        }
      });
    });
  }

  get openId(): string | undefined {
    return this.store.conversationStore.$.current$.peek();
  }

  say(input: string): void {
    const { userMessageId } = this.store.startCompletion({ input })!;
    this.sent.set(userMessageId, { conversationId: this.openId!, isRefused: input === refusedInput });
  }

  stop(): void {
    const question = this.store.chatContainerStore.processingState$.peek(this.openId ?? "");
    if (question) this.sent.delete(question);
    this.store.abort();
  }

  answer(): void {
    const toolCallId = this.store.conversationStore.$.askUserQuestionRequest$.peek()?.id;
    if (!toolCallId) return;
    this.answered.add(toolCallId);
    const result = [{ question: "Shall I?", answer: "Yes" }];
    this.store.continue({ toolCallId, type: "success", result }).catch((error: unknown) => {
      console.warn("The question stands again", error);
      this.answered.delete(toolCallId);
    });
  }

  /** The page ends without a word, so that what it would still store is lost, and begins anew where it was. */
  reload(): ChatWindow {
    const [localStorage, sessionStorage] = [this.#localStorage, this.#sessionStorage].map(
      ({ texts }) => new MemoryStorage(texts),
    );
    const next = new ChatWindow(this.#service, localStorage, sessionStorage);
    void next.#reopen(this.openId, this.#wholeParts(this.openId));
    this.close();
    return next;
  }

  close(): void {
    this.#isClosed = true;
    this.#unsubscribe();
    this.store.dispose();
    this.#backend.dispose();
  }

  async #reopen(conversationId: string | undefined, shown: readonly string[]): Promise<void> {
    if (conversationId === undefined) return;
    const openedAt = Date.now();
    void this.store.openConversation(conversationId);
    const isLoaded = await this.store.conversationStore.loadConversation(conversationId);
    // What is acknowledged after a second may be stored later than what such a late answer tells.
    if (!isLoaded || Date.now() - openedAt >= 1000) return;
    const held = new Set(this.#wholeParts(conversationId));
    const { messages = [] } = this.#service.conversations.get(conversationId) ?? {};
    const isThere = (part: string) => messages.some(({ messageId }) => part.startsWith(messageId));
    this.forgotten.push(...shown.filter((part) => isThere(part) && !held.has(part)));
  }

  /** The texts and results in a conversation to which nothing more is added. */
  #wholeParts(conversationId = ""): string[] {
    const { messages } = this.store.conversationStore.getConversation(conversationId) ?? {};
    return (messages?.peek() ?? []).flatMap(({ id, parts$ }) =>
      parts$.peek().flatMap((part) => {
        const isWhole = part.kind === "tool-call" ? part.status === "complete" : "done" in part && part.done;
        return isWhole && part.kind !== "request" ? `${id} ${partKey(part)}` : [];
      }),
    );
  }
}
