/*
 * Sets up a ChatContainerStore around a single conversation "c" and puts the test in the place of
 * everything around it: service, clock and frames. What the service says goes in through tell,
 * tellPart and load, which emit on one event emitter that the store can listen to. What the store
 * asks of the service is collected in asked and stays pending until the test answers or fails it.
 * The outcome can be read from lines, prefilled and conversation.
 */
import { cell } from "#/base/cell";
import { EventEmitter } from "#/base/event-emitter";
import { ReactiveList } from "#/base/reactive-list";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import type { ChatMessageRecord } from "#/pages/client/records/message";
import type { ChatPart } from "#/pages/client/records/part";
import type { ChatBackend, ConversationEvent } from "../../transport/chat-backend";
import type { StreamedEvent } from "../../transport/stream-events";
import { ChatContainerStore } from "./chat-container-store";
import type { ChatMessage } from "./chat-message";
import type { ConversationAccess, ConversationOfMessages } from "./conversation-access";
import { StructuredOutputProjectionStore } from "./structured-output-projection-store";

interface AskedRequest {
  readonly method: string;
  readonly params: readonly unknown[];
  /**
   * Settles the promise that the store got for this call; until answer or fail is called, the
   * store keeps waiting.
   */
  answer(value?: unknown): void;
  fail(error: Error): void;
}

/**
 * Includes the changes that updateConversationProperty takes, so that spreading them over a
 * conversation gives a conversation again.
 */
type Conversation = ConversationOfMessages & Parameters<ConversationAccess["updateConversationProperty"]>[1];

type EventData<Kind extends StreamedEvent["kind"]> = Extract<StreamedEvent, { kind: Kind }>["data"];

/** A container store with one open conversation. The test plays the service and draws the frames. */
export class TestChat {
  readonly connected$ = cell(true);
  readonly asked: AskedRequest[] = [];
  readonly prefilled: unknown[] = [];
  /**
   * Replaced by a new object at each property change, so read it afresh instead of keeping a
   * reference.
   */
  conversation: Conversation = { title: "···", messages: new ReactiveList<ChatMessage>() };
  /** Ends when the service has the conversation. */
  ready: Promise<unknown> = Promise.resolve();
  /**
   * The store's clock. It moves only when a test sets it, so silences of minutes need no waiting.
   */
  now = 0;
  readonly store: ChatContainerStore;

  readonly #events = new EventEmitter<{ event: ConversationEvent }>();
  #frame: (() => void) | undefined;

  constructor() {
    // Fields are initialised before this body runs, so #backend can already use connected$ and
    // #events.
    this.store = new ChatContainerStore({
      backend: this.#backend(),
      conversations: {
        $: { current$: cell<string | undefined>("c") },
        getConversation: (id) => (id === "c" ? this.conversation : undefined),
        ensureConversation: () => ({ id: "c", ready: this.ready }),
        applyConversationRecord: () => {},
        updateConversationProperty: (_, changes) => {
          this.conversation = { ...this.conversation, ...changes };
        },
        touchConversation: () => {},
        prefillSender: (prefill) => void this.prefilled.push(prefill),
      },
      lang$: cell("en"),
      mountPoints$: cell([]),
      figures: new StructuredOutputProjectionStore(() => undefined),
      now: () => this.now,
      requestFrame: (callback) => {
        // Keeps just the newest callback. It runs when the test calls drawFrame, and cancelling it
        // leaves nothing to draw.
        this.#frame = callback;
        return () => (this.#frame = undefined);
      },
    });
  }

  /** The service tells something of the conversation. */
  tell<Kind extends StreamedEvent["kind"]>(kind: Kind, data: EventData<Kind>): void {
    // The cast is needed because TypeScript can't tell that a generic kind and its data belong to
    // the same member of the union.
    this.#events.emit("event", { kind, conversationId: "c", data } as ConversationEvent);
  }

  tellPart(messageId: string, part: ChatPart): void {
    this.tell("part", { messageId, part });
  }

  /** The stored conversation arrives. */
  load(messages: readonly Pick<ChatMessageRecord, "messageId" | "role" | "parts" | "metadata">[]): void {
    const stored = { conversationId: "c", userId: "u", createdAt: 1, updatedAt: 1 };
    // The shared fields come first, so whatever a message brings itself wins over them.
    const detail = {
      conversation: { ...stored, chatTools: [] } satisfies ConversationRecord,
      messages: messages.map((message) => ({ ...stored, ...message })),
    };
    const snapshot = { detail, unheard: [], since: [] };
    this.#events.emit("event", { kind: "snapshot", conversationId: "c", snapshot });
  }

  drawFrame(): void {
    this.#frame?.();
  }

  /** The newest request of this kind. */
  request(method: keyof ChatBackend): AskedRequest {
    // Requests stay in the list after they are answered, so this may return a settled one if the
    // store hasn't asked again.
    const found = this.asked.findLast((request) => request.method === method);
    if (!found) throw new Error(`${method} was not asked`);
    return found;
  }

  /** What stands in the conversation. */
  get lines(): string[] {
    // One line per message: an assistant message with the live text "Hello" and a "complete" part
    // reads "assistant: Hello, complete".
    return this.conversation.messages.peek().map(({ role, parts$ }) => {
      const parts = parts$.peek().map((part) => {
        if (part.kind === "error") return part.errorText;
        return "text$" in part ? part.text : part.kind;
      });
      return `${role}: ${parts.join(", ")}`;
    });
  }

  #backend(): ChatBackend {
    const own = {
      connected$: this.connected$,
      onConversationEvent: (listener: (event: ConversationEvent) => void) =>
        this.#events.on("event", listener),
    };
    // Names in own are served directly. Any other name yields a function that records the call
    // under that name, so new backend methods need no code here.
    return new Proxy(own, {
      get: (_, method: string) =>
        own[method as keyof typeof own] ??
        ((...params: unknown[]) =>
          new Promise((answer, fail) => void this.asked.push({ method, params, answer, fail }))),
    }) as unknown as ChatBackend;
  }
}
