/*
 * Joins the chat socket to the conversation streams of one user. An incoming event is first
 * offered to the streams, which decide whether it is news; then its cursor is scheduled for
 * storing, it may be logged and acknowledged, and only then is it passed on. On each new
 * connection the gateway asks the service to replay from the known cursors before it reports
 * itself connected. Where replay fails, the streams are told what is owed and recover it. Two
 * flags, once lowered, turn off replay or acknowledgement for a service that doesn't know those
 * methods.
 */
import { cell, type Readable } from "#/base/cell";
import { EventEmitter } from "#/base/event-emitter";
import { type Disposable, DisposableBag, type Dispose } from "#/base/lifetime";
import { pageStorage } from "#/base/page-storage";
import { retry } from "#/base/retry";
import { singleFlight } from "#/base/single-flight";
import type { ChatNotificationParams, ReplayMeta, StreamAck, StreamCursor } from "#/contracts/chat-socket";
import type { ChatBackend, ConversationEvent, StreamedEvent } from "../chat-backend";
import { ConnectionError } from "../connection-error";
import { type CallProcedure, chatDataOperations, type ChatDataOperations } from "../data-operations";
import { ChatLocalWal, isLogged } from "./chat-local-wal";
import { ChatRouterAddress, type ChatRouterOptions } from "./chat-router-address";
import { type Clock, systemClock, Timers } from "./clock";
import { ConversationStreams } from "./conversation-streams";
import { CursorPersistence } from "./cursor-persistence";
import { JsonRpcWebSocketTransport, type ServiceNotification } from "./json-rpc-transport";
import { isMethodNotFoundError } from "./method-not-found";
import { pageSignals, type PageSignals } from "./page-signals";
import type { ReconnectionOptions } from "./reconnecting-socket";
import { serviceOperations } from "./service-operations";
import { StreamAcks } from "./stream-acks";

/**
 * The clock, storages, signals and socket can be replaced; what is left out falls back to the
 * page's own.
 */
interface GatewayOptions extends ChatRouterOptions, Pick<ReconnectionOptions, "openSocket"> {
  readonly clock?: Clock;
  readonly localStorage?: Storage;
  readonly sessionStorage?: Storage;
  readonly signals?: PageSignals;
}

interface GatewayEvents {
  conversation: ConversationEvent;
  projectFilesUpdated: ChatNotificationParams<"projectFilesUpdated">;
  connected: void;
}

/**
 * Both reconnect values go to the transport; retries of single requests have settings of their
 * own.
 */
const GATEWAY_MAX_RECONNECT_RETRIES = 15;
const RECONNECT_INTERVAL_MS = 3000;
const RESUME_TIMEOUT_MS = 15_000;
const SOFT_ACK_INTERVAL_MS = 10_000;
/** A fuller log means that the service is behind with what it should store. */
const WAL_ACK_PRESSURE_RATIO = 0.7;

/** The backend of a signed-in user: data over the chat data service, all that streams over one socket. */
export function createChatBackend(
  userId: string,
  callProcedure: CallProcedure,
  options?: GatewayOptions,
): ChatBackend & Disposable {
  const data = chatDataOperations(callProcedure);
  const gateway = new JsonRpcChatBackendGateway(userId, data, options);
  const service = serviceOperations(gateway.request);
  // Copies the operations onto the gateway itself, so its private fields keep working. Later
  // arguments win: the two methods below replace those of the same name in `service` and `data`.
  return Object.assign(gateway, data, service, {
    completion: async (input: Parameters<typeof service.completion>[0]) => {
      await service.completion(input);
      // Reached only if the completion succeeded; a rejected one goes to the caller without ending
      // the turn here.
      gateway.endTurn(input.conversationId);
    },
    createConversation: (input: Parameters<typeof data.createConversation>[0]) => {
      // Comes before the request, so the streams know the conversation before the service can send
      // anything about it.
      gateway.beginConversation(input.conversationId);
      return data.createConversation(input);
    },
  });
}

/** Brings the conversations' events from the service to the stores, each once and none lost. */
class JsonRpcChatBackendGateway implements Disposable {
  readonly connected$: Readable<boolean>;
  readonly request: JsonRpcWebSocketTransport["request"];
  readonly loadConversation: ChatBackend["loadConversation"];

  readonly #connected$ = cell(false);
  readonly #events = new EventEmitter<GatewayEvents>();
  readonly #bag = new DisposableBag();
  readonly #timers: Timers;
  readonly #transport: JsonRpcWebSocketTransport;
  readonly #streams: ConversationStreams;
  readonly #cursors: CursorPersistence;
  readonly #wal: ChatLocalWal;
  readonly #acks: StreamAcks;
  /**
   * When each conversation was last picked for an acknowledgement in the middle of a reply.
   */
  readonly #softAckAt = new Map<string, number>();
  /**
   * Only this conversation is logged, and only it is acknowledged before a reply is complete.
   */
  #activeConversationId: string | undefined;
  /** Changes with every connection. */
  #connection: symbol | undefined;
  /**
   * Lowered when the service answers that it doesn't know the method, and not raised again while
   * this gateway lives.
   */
  #resumeSupported = true;
  #ackSupported = true;

  constructor(userId: string, data: ChatDataOperations, options: GatewayOptions = {}) {
    const {
      clock = systemClock,
      localStorage = pageStorage("localStorage"),
      sessionStorage = pageStorage("sessionStorage"),
      signals = pageSignals,
      openSocket,
    } = options;
    this.#timers = this.#bag.add(new Timers(clock));
    this.#bag.add(this.#events);

    this.#wal = new ChatLocalWal(userId, { storage: localStorage, now: () => clock.now() });
    this.#acks = new StreamAcks((acks) => this.#sendAcks(acks), this.#timers);
    this.#streams = new ConversationStreams({
      // A conversation that the service doesn't have gives undefined; other failures are passed
      // on.
      fetch: (conversationId) => data.getConversation(conversationId).catch(ignoreNotFound),
      catchUp: (conversationId) => this.#catchUp(conversationId),
      readLog: (conversationId) => this.#readLog(conversationId),
      emit: (event) => this.#events.emit("conversation", event),
      sleep: this.#timers.sleep,
    });
    this.#cursors = new CursorPersistence({
      storageKey: `zavik-chat-seq-cursors:${userId}`,
      storage: sessionStorage,
      clock: this.#timers,
      // A function, so that each write takes the cursors as they are at that moment.
      cursors: () => this.#streams.cursors,
    });
    // Must come before the first connection, since the replay asks for what follows these cursors.
    this.#streams.restore(this.#cursors.restore());
    this.#bag.add(() => this.#cursors.persistNow());
    // Leaving the page may come before a scheduled write, so the cursors are written at once.
    this.#bag.add(signals.onLeave(() => this.#cursors.persistNow()));

    const address = new ChatRouterAddress(userId, { storage: sessionStorage, ...options });
    this.#transport = new JsonRpcWebSocketTransport(address.resolve, {
      minReconnectionDelay: RECONNECT_INTERVAL_MS,
      maxRetries: GATEWAY_MAX_RECONNECT_RETRIES,
      // Asked anew each time, because replies begin and end while the socket stays open.
      expectsFrames: () => this.#streams.hasReplyUnderWay,
      clock,
      ...(openSocket && { openSocket }),
    });
    this.#bag.add(this.#transport);
    this.#transport.events.on("notification", (notification) => this.#onNotification(notification));
    this.#transport.events.on("connected", () => void this.#onConnected());
    this.#transport.events.on("disconnected", () => this.#onDisconnected());
    this.#bag.add(signals.onReturn(() => this.#transport.checkConnection()));

    this.connected$ = this.#connected$;
    // An arrow function, so that it can be handed on alone, as createChatBackend does with
    // serviceOperations.
    this.request = (...args) => this.#transport.request(...args);
    this.loadConversation = this.#streams.load;
  }

  onConversationEvent(listener: (event: ConversationEvent) => void): Dispose {
    return this.#events.on("conversation", listener);
  }

  onProjectFilesUpdated(listener: (update: GatewayEvents["projectFilesUpdated"]) => void): Dispose {
    return this.#events.on("projectFilesUpdated", listener);
  }

  onConnected(listener: () => void): Dispose {
    return this.#events.on("connected", listener);
  }

  beginConversation(conversationId: string): void {
    this.#streams.begin(conversationId);
  }

  /** The service has answered: all that belongs to the turn was sent. */
  endTurn(conversationId: string): void {
    this.#streams.endTurn(conversationId);
  }

  /**
   * Opening a conversation also recovers it. With undefined, nothing is logged any more and the
   * acknowledgement times are forgotten.
   */
  setWalActiveConversation(conversationId: string | undefined): void {
    this.#activeConversationId = conversationId;
    if (conversationId === undefined) this.#softAckAt.clear();
    else this.#streams.recover(conversationId);
  }

  /**
   * A failure is only logged, so whoever awaits this goes on either way.
   */
  readonly resumeConversationBinding = singleFlight(async (conversationId: string): Promise<void> => {
    try {
      await this.#resume([{ conversationId, lastSeq: this.#streams.get(conversationId).cursor }]);
    } catch (error) {
      console.warn("[JsonRpcChatBackendGateway] failed to resume conversation binding", {
        conversationId,
        error,
      });
    }
  });

  /**
   * Tries again every second without a limit, but only for a lost connection. An error that the
   * service itself answers with, or the end of the gateway, stops it.
   */
  async abort(messageId: string, abortMessage: string): Promise<void> {
    await retry(
      // An abort that was under way when the connection broke may not have arrived.
      () => this.request("chat.abort", { messageId, abortMessage }, { reconnectTimeoutMs: 0 }),
      {
        tries: Infinity,
        pauseMs: 1000,
        growth: 1,
        sleep: this.#timers.sleep,
        retryable: (error) => error instanceof ConnectionError && !this.#bag.disposed,
      },
    );
  }

  dispose(): void {
    this.#bag.dispose();
  }

  async #onConnected(): Promise<void> {
    // A fresh symbol tells this connection from later ones, so that work still awaited for an old
    // one can see that it is out of date.
    const connection = (this.#connection = Symbol("connection"));
    const isCurrent = () => this.#connection === connection;
    // Replay is asked for first: #catchUp and the "connected" listeners wait for what follows
    // below, so they start after the cursors were sent.
    await this.#resumeAll(isCurrent);
    // The connection may have gone or been replaced during the wait. Then its successor reports
    // itself, and this one must not set connected$.
    if (!isCurrent()) return;
    this.#connected$.set(true);
    this.#events.emit("connected");
    this.#streams.recover();
  }

  #onDisconnected(): void {
    // Makes isCurrent false for the connection that has just ended, which also stops its retries.
    this.#connection = undefined;
    this.#connected$.set(false);
  }

  async #resumeAll(isCurrent: () => boolean): Promise<void> {
    // Taken once, so that all tries and the handling of a failure speak of the same cursors.
    const cursors = this.#streams.followed;
    if (!this.#resumeSupported || cursors.length === 0) return;
    try {
      await retry(() => this.#inTime(this.#resume(cursors)), {
        tries: 3,
        pauseMs: 500,
        maxPauseMs: 3000,
        sleep: this.#timers.sleep,
        // After a disconnect a further try is pointless here, since the next connection starts a
        // replay of its own.
        retryable: (error) => isCurrent() && isTransientResumeError(error),
        onRetry: (error, attempt) =>
          console.warn(
            `[JsonRpcChatBackendGateway] resume stream transient failure, retrying (${attempt}/3)`,
            error,
          ),
      });
    } catch (error) {
      // A failure on an old connection marks nothing as owed; the newer one asks again from its
      // own cursors.
      if (isCurrent()) this.#onResumeFailed(cursors, error);
    }
  }

  /**
   * An unknown method turns replay off for good. An authorization failure is only logged. Any
   * other failure records a gap for every cursor that was sent.
   */
  #onResumeFailed(cursors: readonly StreamCursor[], error: unknown): void {
    if (isMethodNotFoundError(error)) {
      this.#resumeSupported = false;
      console.warn("[JsonRpcChatBackendGateway] chat.resumeStream not supported, fallback to legacy mode");
      return;
    }
    console.warn("[JsonRpcChatBackendGateway] resume stream failed:", error);
    if (error instanceof Error && /unauthorized/i.test(error.message)) return;
    for (const { conversationId, lastSeq } of cursors) {
      // The cursor is the last event received, so the gap starts one later: with lastSeq 41 it is
      // owed from 42.
      this.#streams.owe(conversationId, { reason: "resumeFailed", fromSeq: lastSeq + 1 });
    }
    // The open conversation is recovered at once; the others are covered by the general recovery
    // after connecting.
    if (this.#activeConversationId !== undefined) this.#streams.recover(this.#activeConversationId);
  }

  /** Asks for what came after the cursors. The events themselves come as any others. */
  async #resume(cursors: StreamCursor[]): Promise<void> {
    const { replayed } = await this.request("chat.resumeStream", { cursors }, { reconnectTimeoutMs: 0 });
    for (const range of replayed) {
      const { conversationId, fromSeq, toSeq, truncated } = range;
      if (truncated) {
        console.warn(
          `[JsonRpcChatBackendGateway] Replay truncated for conversation ${conversationId}, fromSeq=${fromSeq}, toSeq=${toSeq}`,
        );
      }
      // Listeners hear of the range before the streams act on it, so "resumed" precedes whatever
      // the streams emit because of it.
      this.#events.emit("conversation", { kind: "resumed", conversationId, range });
      this.#streams.resume(range);
    }
  }

  /**
   * Limits only the waiting: a request that is too late isn't cancelled. The timer is stopped
   * whichever side finishes first.
   */
  async #inTime(resume: Promise<void>): Promise<void> {
    let stopTimer: Dispose | undefined;
    const timeout = new Promise<void>((_, reject) => {
      stopTimer = this.#timers.after(RESUME_TIMEOUT_MS, () => reject(new Error("resume stream timed out")));
    });
    await Promise.race([resume, timeout]).finally(() => stopTimer?.());
  }

  /** An answer comes after all events that were sent before it. */
  async #catchUp(conversationId: string): Promise<void> {
    // A loop, because the connection may be lost again between the event and the moment this goes
    // on.
    while (!this.#connected$.peek()) {
      if (this.#bag.disposed) throw new ConnectionError("Connection disposed");
      await new Promise<void>((resolve) => {
        this.#events.once("connected", resolve);
      });
    }
    // With a cursor below 0 the conversation is bound by a replay request first. Should that fail,
    // the ping is still sent.
    if (this.#streams.get(conversationId).cursor < 0) await this.resumeConversationBinding(conversationId);
    await this.request("ping", undefined, { reconnectTimeoutMs: 0 });
  }

  #onNotification({ method, params }: ServiceNotification): void {
    switch (method) {
      case "message":
      case "part":
      case "delta":
      case "summary":
      case "historyUpdated":
      case "clearMessages":
        // The cast checks nothing; the method name alone decides which shape the params are taken
        // to have.
        return this.#onConversationEvent(method, params as ChatNotificationParams<typeof method>);
      case "projectFilesUpdated":
        return this.#events.emit(method, params as ChatNotificationParams<typeof method>);
      // The service's own greeting is ignored. The transport's "connected" event is what starts
      // the replay.
      case "connected":
        return;
      default:
        console.warn(`[JsonRpcChatBackendGateway] Unknown notification method: ${method}`);
    }
  }

  #onConversationEvent(
    kind: StreamedEvent["kind"],
    { conversationId, data, meta }: ChatNotificationParams<StreamedEvent["kind"]>,
  ): void {
    const event = { kind, conversationId, data } as StreamedEvent;
    // Whatever the streams turn down goes no further: it is neither logged, acknowledged nor
    // passed on.
    if (!this.#streams.receive(event, meta?.seq)) return;
    // An event without meta has no sequence number to store or acknowledge, so it is just passed
    // on.
    if (meta) {
      this.#cursors.schedulePersist();
      // Logged before anybody hears of it, so that a sudden end of the page loses nothing.
      this.#log(event, meta);
      if (this.#isToAcknowledge(event)) this.#acks.add(conversationId, meta.seq);
    }
    this.#streams.pass(event);
  }

  #log({ kind: method, conversationId, data }: StreamedEvent, meta: ReplayMeta): void {
    // Without an eventId an entry isn't logged, nor is a kind that isLogged refuses.
    if (conversationId !== this.#activeConversationId || !meta.eventId || !isLogged(method)) return;
    const { seq, eventId, emittedAt } = meta;
    // The payload repeats conversationId, because #readLog rebuilds the event from the method and
    // the payload alone.
    this.#wal.append({ method, conversationId, eventId, seq, emittedAt, payload: { conversationId, data } });
  }

  #readLog(conversationId: string): StreamedEvent[] {
    return this.#wal
      .read(conversationId)
      .map(({ method, payload }) => ({ kind: method, ...(payload as object) }) as StreamedEvent);
  }

  /** The end of every reply; of the open conversation also, now and then, what is logged. */
  #isToAcknowledge(event: StreamedEvent): boolean {
    const { kind, conversationId } = event;
    if (!this.#ackSupported) return false;
    // Holds for any conversation, open or not, and comes before the limits on log size and time.
    if (kind === "part" && event.data.part.kind === "complete") return true;
    if (conversationId !== this.#activeConversationId || !isLogged(kind)) return false;
    // From a usage of 0.7 on, acknowledgements in the middle of a reply stop; the one at its end
    // still goes out.
    if (this.#wal.usage(conversationId) >= WAL_ACK_PRESSURE_RATIO) return false;
    const now = this.#timers.now();
    // After one at 20,000 ms an event at 29,999 is passed over, and one at 30,000 is acknowledged
    // again.
    if (now - (this.#softAckAt.get(conversationId) ?? 0) < SOFT_ACK_INTERVAL_MS) return false;
    // Noted when the event is picked, not when the service has confirmed it.
    this.#softAckAt.set(conversationId, now);
    return true;
  }

  /**
   * Gives true when the service took the acknowledgements and also when it doesn't know the
   * method; any other failure gives false.
   */
  async #sendAcks(acks: readonly StreamAck[]): Promise<boolean> {
    // The stored cursors must never be behind what the service was told.
    this.#cursors.persistNow();
    try {
      await this.request("chat.ackStream", { acks: [...acks] });
      // Pruned only after the service has confirmed, so a failed request leaves the log whole for
      // #readLog.
      for (const { conversationId, seq } of acks) this.#wal.pruneThroughSeq(conversationId, seq);
      return true;
    } catch (error) {
      if (!isMethodNotFoundError(error)) return false;
      // From now on #isToAcknowledge picks nothing, not even the end of a reply.
      this.#ackSupported = false;
      console.warn("[JsonRpcChatBackendGateway] chat.ackStream not supported, fallback to legacy mode");
      return true;
    }
  }
}

/**
 * Parts of messages in lower case, since the message is lowered before the search: "read
 * ECONNRESET" matches "econnreset".
 */
const transientFailures = [
  "timeout",
  "temporarily unavailable",
  "redis",
  "econnreset",
  "etimedout",
  "connection reset",
];

function isTransientResumeError(error: unknown): boolean {
  // Something thrown that is no Error has no message to search, so it counts as lasting and isn't
  // tried again.
  const message = error instanceof Error ? error.message.toLowerCase() : "";
  return transientFailures.some((part) => message.includes(part));
}

/**
 * Returns undefined for a 404, which #streams gets as the result of its fetch.
 */
function ignoreNotFound(error: unknown): undefined {
  if ((error as { status?: unknown }).status !== 404) throw error;
}
