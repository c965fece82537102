/*
 * Gathers the events of the chat service in a frame queue and applies them to the message lists of
 * the conversations. One pass keeps a fixed order inside a single batch: message changes by
 * conversation, then the open work that follows from them, then turn events, then a review of the
 * turns. Figures are rebuilt after the batch. A snapshot doesn't wait for the frame and flushes
 * the queue at once. The turns call back into the same object to read messages, to show a failure
 * and to refresh the open work when a turn changes.
 */
import { attempt } from "#/base/attempt";
import { batch } from "#/base/cell";
import { every } from "#/base/every";
import { groupBy } from "#/base/group-by";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { ReactiveList } from "#/base/reactive-list";
import { FrameQueue, type RequestFrame } from "#/pages/client/frame-queue";
import type { ChatBackend, ConversationEvent } from "../../transport/chat-backend";
import { inRuns, isMessageNews, messageIdOf } from "../fold-events";
import type { ChatMessage } from "./chat-message";
import type { ConversationAccess } from "./conversation-access";
import { applyRun, applySnapshot, clearMessages, findMessage } from "./live-messages";
import { showLocalError } from "./local-messages";
import { findOpenWork, type OpenWork } from "./open-work";
import { SentAnswers } from "./sent-answers";
import { isFigureCall, type StructuredOutputProjectionStore } from "./structured-output-projection-store";
import { Turns } from "./turns";

/** Whoever looks for a fault sets this global in a running page, and sees in its console what becomes of each event. */
const page = globalThis as { __ZAVIK_DEBUG__?: unknown };

/** Silence ends a turn, so somebody must look when nothing comes. */
const reviewEveryMs = 10_000;

interface UpdaterOptions {
  readonly backend: ChatBackend;
  readonly conversations: ConversationAccess;
  readonly figures: StructuredOutputProjectionStore;
  readonly now?: () => number;
  readonly requestFrame?: RequestFrame;
}

/** Brings the live conversations up to date with what the service tells of them, once a frame. */
export class ConversationUpdater implements Disposable {
  readonly turns: Turns;
  readonly sentAnswers = new SentAnswers();

  readonly #conversations: ConversationAccess;
  readonly #figures: StructuredOutputProjectionStore;
  readonly #events: FrameQueue<ConversationEvent>;
  /**
   * What each conversation was last told, by its message list. The list lives as long as the
   * conversation, so an entry can go with it, and a conversation that is made anew under the same
   * id starts without one.
   */
  readonly #openWork = new WeakMap<ReactiveList<ChatMessage>, OpenWork>();
  readonly #bag = new DisposableBag();

  constructor({ backend, conversations, figures, now, requestFrame }: UpdaterOptions) {
    this.#conversations = conversations;
    this.#figures = figures;
    this.turns = new Turns({
      messagesOf: (conversationId) => this.messagesOf(conversationId)?.peek(),
      showFailure: (conversationId, userMessageId, failure) => {
        const messages = this.messagesOf(conversationId);
        if (messages) showLocalError(messages, userMessageId, failure);
      },
      onChanged: (conversationId) => this.refreshOpenWork(conversationId),
      now,
    });
    // The queue has to stand before the subscription below, since #take pushes into it.
    this.#events = this.#bag.add(new FrameQueue((events) => this.#applyAll(events), requestFrame));
    this.#bag.add(backend.onConversationEvent((event) => this.#take(event)));
    this.#bag.add(every(reviewEveryMs, () => this.turns.review()));
  }

  messagesOf(conversationId: string): ReactiveList<ChatMessage> | undefined {
    return this.#conversations.getConversation(conversationId)?.messages;
  }

  /** Applies at once what would wait for the next frame. */
  flush(): void {
    this.#events.flush();
  }

  /** Tells the conversation what its messages leave to do, after they have changed. */
  refreshOpenWork(conversationId: string): void {
    const messages = this.messagesOf(conversationId);
    if (!messages) return;
    // On the first call nothing is remembered, so both are undefined and a conversation without
    // open work gets no update.
    const { todoList, askUserQuestionRequest } = this.#openWork.get(messages) ?? {};
    const work = findOpenWork(messages.peek(), this.turns.running.peek(conversationId));
    // Remembered before the conversation is told, so that a refresh set off by the update compares
    // with the new work and doesn't tell it again.
    this.#openWork.set(messages, work);
    // Told only when it has changed, since the user may have put the list away.
    if (work.todoList !== todoList) {
      this.#conversations.updateConversationProperty(conversationId, { todoList: work.todoList });
    }
    if (work.askUserQuestionRequest !== askUserQuestionRequest) {
      const request = work.askUserQuestionRequest;
      this.#conversations.updateConversationProperty(conversationId, { askUserQuestionRequest: request });
    }
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #take(event: ConversationEvent): void {
    this.#events.push(event);
    // Whoever loads a conversation expects it to be there when the load has ended.
    if (event.kind === "snapshot") this.flush();
  }

  #applyAll(events: readonly ConversationEvent[]): void {
    const changed = new Set<string>();
    const newFigures = new Set<string>();
    const apply = (run: readonly ConversationEvent[]) =>
      attempt("[ChatContainerStore] an event was not applied", () => this.#apply(run));
    // Turn events are held back until the messages of the same frame are in place.
    const changes = events.filter(({ kind }) => kind !== "turn");
    batch(() => {
      this.sentAnswers.around(() => {
        for (const ofOne of groupBy(changes, (event) => event.conversationId).values())
          inRuns(ofOne).forEach(apply);
      });
      for (const event of changes) {
        // Deltas alone mark nothing here: a conversation that got no other event keeps its open
        // work and its figures as they are.
        if (event.kind === "delta") continue;
        changed.add(event.conversationId);
        // A part counts only if it is a figure call; any other event that gets here, such as a
        // snapshot or a cleared list, may change which figures there are.
        if (event.kind !== "part" || isFigureCall(event.data.part)) newFigures.add(event.conversationId);
      }
      for (const conversationId of changed) this.refreshOpenWork(conversationId);
      // What is running is read from the messages.
      for (const event of events) if (event.kind === "turn") apply([event]);
      this.turns.review();
    });
    // The sets hold each conversation once, so ten events of one conversation in a frame lead to
    // one rebuild, which reads the finished messages.
    for (const conversationId of newFigures) this.#refreshFigures(conversationId);
  }

  #apply(run: readonly ConversationEvent[]): void {
    // A run is never empty. Snapshots, clearings and turn events must come as runs of one, because
    // only the first event is read for them; the default case alone handles the whole run.
    const event = run[0]!;
    const { conversationId } = event;
    if (event.kind === "snapshot") {
      // Has to come before the messages are looked up: a conversation that is still being loaded
      // may be held only after this.
      this.#conversations.applyConversationRecord(event.snapshot.detail.conversation);
    }
    const messages = this.messagesOf(conversationId);
    if (page.__ZAVIK_DEBUG__) {
      const fate = messages ? `Processing ${event.kind}` : "Ignore event: invalid conversation";
      for (const each of run) console.debug(`[ChatContainerStore] ${fate}`, each);
    }
    if (!messages) return;
    switch (event.kind) {
      case "clearMessages":
        return clearMessages(messages, event);
      case "snapshot":
        return applySnapshot(messages, event.snapshot);
      case "turn":
        return this.turns.hearNews(conversationId, event.news);
      default:
        return this.#applyRun(conversationId, messages, run);
    }
  }

  #applyRun(
    conversationId: string,
    messages: ReactiveList<ChatMessage>,
    run: readonly ConversationEvent[],
  ): void {
    // Each history replaces the one before, so of several in a run only the last is passed on.
    const news = run.findLast((event) => event.kind === "summary" || event.kind === "historyUpdated");
    if (news) {
      const { history: historyRecord } = news.data;
      this.#conversations.updateConversationProperty(conversationId, { historyRecord });
    }
    const ids = new Set(run.filter(isMessageNews).map(messageIdOf));
    // Asked before the run is applied, since afterwards the new message would be found in the list
    // and nothing would count as new.
    const isNew = run.some((event) => event.kind === "message" && !findMessage(messages, event.data.id));
    if (isNew) this.#conversations.touchConversation(conversationId);
    applyRun(messages, run);
    // A reply that goes on means that its question is being answered, whoever asked it.
    for (const id of ids) {
      // Looked up after the run is applied, so that a reply which began in this very run is found
      // too.
      const message = findMessage(messages, id);
      if (message?.role === "assistant") this.turns.hear(conversationId, message.userMessageId);
    }
  }

  #refreshFigures(conversationId: string): void {
    const conversation = this.#conversations.getConversation(conversationId);
    if (!conversation) return this.#figures.clearConversation(conversationId);
    void this.#figures.rebuildConversation(
      conversationId,
      conversation.messages.peek(),
      conversation.historyRecord,
    );
  }
}
