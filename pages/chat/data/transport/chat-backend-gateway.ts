/*
 * Joins one socket with the data service into the backend that the chat uses. A notification is
 * read, given to its conversation's stream, which decides whether it counts, then noted for
 * cursors, log and acknowledgement, and only then passed to listeners. Each new connection first
 * resumes all streams; the gateway calls itself connected after that, and whatever waits for a
 * connection goes on. Parts that need an end are put into one bag, which `dispose` empties.
 */
import { cell, type Readable } from "#/base/cell";
import { EventEmitter } from "#/base/event-emitter";
import { isDefined } from "#/base/is-defined";
import { type Disposable, DisposableBag, type Dispose } from "#/base/lifetime";
import { pageStorage } from "#/base/page-storage";
import { fieldsOf, needed, numberOf, recordReader, textOf } from "#/base/read-fields";
import type { ChatNotificationParams } from "#/contracts/chat-socket";
import { sessionEvents } from "#/pages/client/authorized-fetch";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { type Clock, systemClock, Timers } from "#/pages/client/clock";
import { ConnectionError } from "#/pages/client/connection-error";
import { onAttention, pageSignals, type PageSignals } from "#/pages/client/page-signals";
import type { ChatBackend, ConversationEvent } from "./chat-backend";
import { ChatLocalWal, isLogged } from "./chat-local-wal";
import { ChatRouterAddress, type ChatRouterOptions } from "./chat-router-address";
import { ConversationStreams } from "./conversation-streams";
import { CursorPersistence } from "./cursor-persistence";
import { chatDataOperations, type ChatDataOperations } from "./data-operations";
import { JsonRpcWebSocketTransport, type ServiceNotification } from "./json-rpc-transport";
import type { ReconnectionOptions } from "./reconnecting-socket";
import { serviceOperations } from "./service-operations";
import { StreamAcks } from "./stream-acks";
import { isEventKind, readEvent, type StreamedEvent } from "./stream-events";
import { StreamResume } from "./stream-resume";

/**
 * All of these can be left out: the constructor falls back to the page's own storage, signals and
 * clock.
 */
interface GatewayOptions extends ChatRouterOptions, Pick<ReconnectionOptions, "openSocket"> {
  readonly clock?: Clock;
  readonly localStorage?: Storage;
  readonly sessionStorage?: Storage;
  readonly signals?: PageSignals;
}

/**
 * `connected` is emitted after the streams have been resumed, not when the socket opens.
 */
interface GatewayEvents {
  conversation: ConversationEvent;
  projectFilesUpdated: ChatNotificationParams<"projectFilesUpdated">;
  connected: void;
}

const GATEWAY_MAX_RECONNECT_RETRIES = 15;
const RECONNECT_INTERVAL_MS = 3000;
const SILENCE_CHECK_INTERVAL_MS = 5000;

/** The backend of a signed-in user: data over the chat data service, all that streams over one socket. */
export function createChatBackend(
  userId: string,
  callProcedure: CallProcedure,
  options?: GatewayOptions,
): ChatBackend & Disposable {
  const data = chatDataOperations(callProcedure);
  const gateway = new JsonRpcChatBackendGateway(userId, data, options);
  // Copies onto the gateway itself, so its own methods stay reachable. Later objects win, which is
  // why `createConversation` comes last: it has to replace the plain one from `data`.
  return Object.assign(gateway, data, serviceOperations(gateway), {
    // The stream gets the promise, not its result, so it knows of the conversation while the
    // service is still creating it.
    createConversation: (input: Parameters<typeof data.createConversation>[0]) =>
      gateway.beginConversation(input.conversationId, data.createConversation(input)),
  });
}

/** Brings the conversations' events from the service to the stores, each once and none lost. */
class JsonRpcChatBackendGateway implements Disposable {
  readonly connected$: Readable<boolean>;
  readonly request: JsonRpcWebSocketTransport["request"];
  readonly loadConversation: ChatBackend["loadConversation"];

  /**
   * Stays false while a new connection is still resuming.
   */
  readonly #connected$ = cell(false);
  readonly #events = new EventEmitter<GatewayEvents>();
  readonly #bag = new DisposableBag();
  readonly #wal: ChatLocalWal;
  readonly #transport: JsonRpcWebSocketTransport;
  readonly #streams: ConversationStreams;
  readonly #cursors: CursorPersistence;
  readonly #acks: StreamAcks;
  readonly #resume: StreamResume;
  /**
   * Owner of events that name no conversation, and the only conversation whose events are written
   * to the log.
   */
  #activeConversationId: string | undefined;
  /** Another one with every connection. */
  #connection: symbol | undefined;

  /**
   * Some closures below use fields that are set further down, such as `#resume` and `#acks`, so
   * none of them may run before those are assigned.
   */
  constructor(userId: string, data: ChatDataOperations, options: GatewayOptions = {}) {
    const {
      clock = systemClock,
      localStorage = pageStorage("localStorage"),
      sessionStorage = pageStorage("sessionStorage"),
      signals = pageSignals,
      openSocket,
    } = options;
    const timers = this.#bag.add(new Timers(clock));
    this.#bag.add(this.#events);

    this.#wal = new ChatLocalWal(userId, { storage: localStorage, now: () => clock.now() });
    this.#streams = new ConversationStreams({
      // A conversation that doesn't exist gives undefined; other failures reach the stream as
      // errors.
      fetch: (conversationId) => data.getConversation(conversationId).catch(ignoreNotFound),
      // Waits for the end of `resumeAll`, as the gateway is connected only then. `resumeAll`
      // therefore must not await this, or each would wait for the other.
      catchUp: async (...conversationIds) => {
        await this.#whenConnected();
        await this.#resume.resume(conversationIds);
      },
      readLog: (conversationId) => this.#readLog(conversationId),
      emit: (event) => this.#events.emit("conversation", event),
      clock: timers,
    });
    // Skipped without a connection, when silence says nothing about a reply; resuming makes up for
    // the outage later.
    timers.every(SILENCE_CHECK_INTERVAL_MS, () => {
      if (this.#connected$.peek()) this.#streams.checkSilence();
    });
    this.#cursors = new CursorPersistence({
      storageKey: `zavik-chat-seq-cursors:${userId}`,
      storage: sessionStorage,
      clock: timers,
      cursors: () => this.#streams.cursors,
    });
    // Done before the transport exists, so that the first connection already resumes from the
    // saved numbers. With a saved `lastSeq` of 1, the service is asked for what follows 1.
    for (const { conversationId, lastSeq } of this.#cursors.restore()) {
      this.#streams.of(conversationId).restore(lastSeq);
    }
    // Received events only schedule a save, so the latest numbers have to be written at once when
    // the gateway ends or the page is left.
    this.#bag.add(() => this.#cursors.persistNow());
    this.#bag.add(signals.onLeave(() => this.#cursors.persistNow()));

    const address = new ChatRouterAddress(userId, { storage: sessionStorage, ...options });
    this.#transport = this.#bag.add(
      new JsonRpcWebSocketTransport(address.resolve, {
        minReconnectionDelay: RECONNECT_INTERVAL_MS,
        maxRetries: GATEWAY_MAX_RECONNECT_RETRIES,
        expectsFrames: () => this.#streams.hasReplyUnderWay,
        clock,
        ...(openSocket && { openSocket }),
      }),
    );
    this.#transport.events.on("notification", (notification) => this.#onNotification(notification));
    this.#transport.events.on("connected", () => void this.#onConnected());
    this.#transport.events.on("disconnected", () => this.#onDisconnected());
    this.#bag.add(onAttention(() => this.#transport.checkConnection(), signals));
    // Nobody tries to connect for whoever is signed out.
    this.#bag.add(sessionEvents.on("renewed", () => this.#transport.checkConnection()));

    this.connected$ = this.#connected$;
    this.loadConversation = (conversationId) => this.#streams.of(conversationId).load();
    const request = (this.request = (...args) => this.#transport.request(...args));
    // Keeps the saved cursors level with what is acknowledged, so that a page loaded anew doesn't
    // go on from an older number.
    const beforeSend = () => this.#cursors.persistNow();
    this.#acks = new StreamAcks({
      request,
      whenConnected: () => this.#whenConnected(),
      wal: this.#wal,
      clock: timers,
      beforeSend,
    });
    this.#resume = new StreamResume({ request, streams: this.#streams, timers });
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

  beginConversation<Created>(conversationId: string, creation: Promise<Created>): Promise<Created> {
    return this.#streams.of(conversationId).begin(creation);
  }

  /**
   * With undefined no conversation is open: events that name none are dropped, and nothing is
   * logged. Each change also clears outdated entries from the log.
   */
  setWalActiveConversation(conversationId: string | undefined): void {
    this.#activeConversationId = conversationId;
    this.#wal.forgetOutdated();
    this.#acks.setActiveConversation(conversationId);
  }

  /**
   * Asks straight away, unlike `catchUp`, which first waits for a connection.
   */
  resumeConversationBinding(conversationId: string): Promise<void> {
    return this.#resume.resume([conversationId]);
  }

  /** What was under way when the connection broke may not have arrived, so it is asked again. */
  readonly requestUntilAnswered: JsonRpcWebSocketTransport["request"] = async (method, params, options) => {
    // Repeats only after a `ConnectionError`; a refusal by the service goes to the caller. The
    // service may have acted on a request whose answer was lost, so use this only for methods that
    // may run twice. Once the gateway is disposed, `#whenConnected` throws and thereby ends the
    // loop.
    for (;;) {
      try {
        // The zero stands after the caller's options and overrides theirs, as waiting for the next
        // connection is done here.
        return await this.request(method, params, { ...options, reconnectTimeoutMs: 0 });
      } catch (error) {
        if (!(error instanceof ConnectionError)) throw error;
        await this.#whenConnected();
      }
    }
  };

  readonly onTurnEnded = (conversationId: string, userMessageId: string): void =>
    this.#streams.of(conversationId).endTurn(userMessageId);

  dispose(): void {
    this.#bag.dispose();
  }

  /**
   * The symbol tells this connection from later ones. If it breaks while `resumeAll` is under way
   * and another opens, `isCurrent` turns false for the first run, which then stops without
   * reporting a connection that is gone.
   */
  async #onConnected(): Promise<void> {
    const connection = (this.#connection = Symbol("connection"));
    const isCurrent = () => this.#connection === connection;
    await this.#resume.resumeAll(isCurrent);
    if (!isCurrent()) return;
    // Set before the event is emitted, because those waiting in `#whenConnected` look at it again
    // when they wake. In the other order they could find false and wait for yet another
    // connection.
    this.#connected$.set(true);
    this.#streams.reconnect();
    this.#events.emit("connected");
  }

  #onDisconnected(): void {
    // Makes a `resumeAll` still under way outdated, so it can't set `connected$` back to true.
    this.#connection = undefined;
    this.#connected$.set(false);
  }

  /** Ends when there is a connection over which the service has told what was missed. */
  async #whenConnected(): Promise<void> {
    // Looks again after each event, since the promise continues a little later and the connection
    // may be lost by then.
    while (this.#bag.disposed || !this.#connected$.peek()) {
      if (this.#bag.disposed) throw new ConnectionError("Connection disposed");
      await new Promise<void>((resolve) => {
        this.#events.once("connected", resolve);
      });
    }
  }

  #onNotification({ method, params }: ServiceNotification): void {
    if (isEventKind(method)) return this.#onConversationEvent(method, params);
    switch (method) {
      case "projectFilesUpdated": {
        const projectId = textOf(fieldsOf(params).projectId);
        // An update without a readable project id is dropped.
        if (projectId !== undefined) this.#events.emit(method, { projectId });
        return;
      }
      // The service's own greeting is ignored; listeners get the gateway's event of that name once
      // resuming is done.
      case "connected":
        return;
      default:
        console.warn(`[JsonRpcChatBackendGateway] Unknown notification method: ${method}`);
    }
  }

  #onConversationEvent(kind: StreamedEvent["kind"], params: unknown): void {
    const { data, ...fields } = fieldsOf(params);
    const conversationId = textOf(fields.conversationId) ?? this.#activeConversationId;
    if (conversationId === undefined) return;
    // Undefined without a readable `seq`. Such an event is still passed on, but leaves no cursor,
    // log entry or acknowledgement.
    const place = readPlace(fields.meta);
    const event = readEvent(kind, conversationId, data);
    const stream = this.#streams.of(conversationId);
    // The stream is told even of an event that couldn't be read, so its number counts as received:
    // after 0 and an unreadable 1, event 2 leaves no gap. Hence `receive` is called before `event`
    // is tested.
    if (!stream.receive(event, place?.seq) || !event) return;
    if (place) {
      this.#cursors.schedulePersist();
      // Logged before anybody hears of it, so that a sudden end of the page loses nothing.
      if (conversationId === this.#activeConversationId && place.eventId && isLogged(kind)) {
        const { eventId, ...rest } = place;
        // Keeps the data as it came, not the event made from it, so `#readLog` reads it by the
        // same rules as a live one.
        this.#wal.append({
          method: kind,
          conversationId,
          eventId,
          ...rest,
          payload: { conversationId, data },
        });
      }
      // Comes after the log entry, so that the service isn't told of an event which a sudden end
      // of the page could still lose.
      this.#acks.consider(event, place.seq);
    }
    stream.pass(event);
  }

  /**
   * Entries that `readEvent` can't make sense of are left out, so one bad entry doesn't spoil the
   * rest of the log.
   */
  #readLog(conversationId: string): StreamedEvent[] {
    return this.#wal
      .read(conversationId)
      .map(({ method, payload }) => readEvent(method, conversationId, fieldsOf(payload).data))
      .filter(isDefined);
  }
}

/** The place of an event in its conversation's stream. Only events that can be replayed have one. */
const readPlace = recordReader({ seq: needed(numberOf), eventId: textOf, emittedAt: numberOf });

/**
 * A status of 404 becomes undefined. Anything else, such as 500 or an error without a status, is
 * thrown on.
 */
function ignoreNotFound(error: unknown): undefined {
  if ((error as { status?: unknown }).status !== 404) throw error;
}
