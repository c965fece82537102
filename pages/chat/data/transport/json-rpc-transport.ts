/*
 * Matches requests and answers by number over a web socket that may be replaced several times
 * while a request is pending. A new connection first has to answer a ping; then the requests that
 * waited for it are sent and "connected" is emitted. Sent requests stay pending over a loss and
 * are not sent again, so their answer may come over a later connection. A periodic check ends
 * overdue requests and notices silence, sleep and a clock that was set back.
 */
import { errorMessageOf } from "#/base/error-message";
import { EventEmitter } from "#/base/event-emitter";
import { tryParseJson } from "#/base/json";
import type { Disposable } from "#/base/lifetime";
import {
  anythingOf,
  booleanOf,
  needed,
  numberOf,
  fieldsOf,
  type Read,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { retry } from "#/base/retry";
import type { ChatMethodName, ChatMethodParams } from "#/contracts/chat-socket";
import { systemClock, Timers } from "#/pages/client/clock";
import { ConnectionError } from "#/pages/client/connection-error";
import { type MethodResult, readResult } from "./method-results";
import { ReconnectingSocket, type ReconnectionOptions, type SocketClosing } from "./reconnecting-socket";

interface TransportOptions extends ReconnectionOptions {
  /** Tells whether something is due from the service besides the answers to requests. */
  readonly expectsFrames?: () => boolean;
}

interface RequestOptions {
  /** How long the request may wait for its answer. */
  readonly timeoutMs?: number;
  /** How long the request may stay open after the connection was first lost: not at all with 0. */
  readonly reconnectTimeoutMs?: number;
  /** The user waits for it, so it doesn't wait for the next attempt to connect. */
  readonly urgent?: boolean;
}

/**
 * Both deadlines are points in time on the transport's clock, not durations, and can be changed
 * because #turnBack moves them. The one for reconnecting is unset until the connection is lost
 * while the request is pending.
 */
interface PendingRequest extends RequestOptions {
  readonly method: string;
  deadlineAt: number;
  reconnectDeadlineAt?: number;
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: Error) => void;
}

export type ServiceNotification = Read<typeof readNotification>;

interface TransportEvents {
  notification: ServiceNotification;
  /** The service has answered over a new connection. */
  connected: void;
  /**
   * Emitted at every close, so it can come without a "connected" before it, when a connection ends
   * before its first ping was answered.
   */
  disconnected: void;
}

/**
 * Tried before readNotification: a frame with a usable id counts as an answer even if it names a
 * method.
 */
const readResponse = recordReader({
  id: needed(numberOf),
  result: anythingOf,
  error: anythingOf,
  /** False marks an interim answer. */
  done: booleanOf,
});

const readNotification = recordReader({ method: needed(textOf), params: anythingOf });

const checkEveryMs = 5000;
const pongTimeoutMs = 5000;
/** Timers that come so late have slept with the machine. */
const sleptMs = 90_000;
/**
 * Silence counts only while a request is pending or expectsFrames says that something is due.
 */
const suspiciousSilenceMs = 30_000;

/** Asks the chat service over one web socket that opens again by itself, and hears what the service sends unasked. */
export class JsonRpcWebSocketTransport implements Disposable {
  readonly events = new EventEmitter<TransportEvents>();

  readonly #options: TransportOptions;
  readonly #timers: Timers;
  readonly #socket: ReconnectingSocket;
  readonly #pending = new Map<number, PendingRequest>();
  /** Requests that wait for a connection. */
  readonly #waiting = new Set<Pick<PendingRequest, "resolve" | "reject">>();
  /**
   * Counts on over all connections, so a late answer can't be taken for that of a newer request.
   * The first request gets 2.
   */
  #lastId = 1;
  /** The open connection, and whether the service has answered over it. */
  #connection: { verified: boolean } | undefined;
  /**
   * Until the first frame comes, the silence is measured from 0 and so counts as long.
   */
  #lastFrameAt = 0;
  #lastCheckAt: number;
  #disposed = false;

  constructor(resolveUrl: () => Promise<string>, options: TransportOptions = {}) {
    this.#options = options;
    this.#timers = new Timers(options.clock ?? systemClock);
    this.#lastCheckAt = this.#timers.now();
    this.#timers.every(checkEveryMs, () => this.#check());
    const listener = {
      onOpen: () => this.#onOpen(),
      onMessage: (data: unknown) => this.#onMessage(data),
      onClose: (closing: SocketClosing) => this.#onClose(closing),
      onError: (error: unknown) => console.error("[JsonRpcWebSocketTransport] WebSocket error:", error),
    };
    // Created last, so that the options and timers its callbacks use are already there.
    this.#socket = new ReconnectingSocket(resolveUrl, listener, options);
  }

  /** Waits for a connection as long as it takes; the time for the answer counts from then on. */
  async request<Name extends ChatMethodName>(
    method: Name,
    params?: ChatMethodParams<Name>,
    options: RequestOptions = {},
  ): Promise<MethodResult<Name>> {
    // A loop, because the connection can be lost again between the end of the wait and the moment
    // this code goes on. A request that finds the socket open is sent at once, even if the first
    // ping is still unanswered.
    while (!this.#socket.isOpen) await this.#nextConnection(options.urgent);
    return readResult(method, await this.#send(method, params, options));
  }

  /** Makes sure of the connection: asks for a sign of life over an open one, and opens a lost one at once. */
  checkConnection(): void {
    if (this.#disposed) return;
    if (this.#socket.isPausing) this.#socket.reconnect();
    else if (this.#connection?.verified) void this.#verify(this.#connection, 1);
  }

  dispose(): void {
    // From here on #nextConnection refuses, so no request is left waiting for a connection that
    // won't come.
    this.#disposed = true;
    this.#timers.dispose();
    this.#socket.dispose();
    this.#rejectAll("Connection disposed", "Connection disposed");
    this.events.dispose();
  }

  #nextConnection(urgent = false): Promise<unknown> {
    if (this.#disposed) return Promise.reject(new ConnectionError("Connection disposed"));
    // After giving up no further attempt is scheduled, so a request has to start one itself.
    // Otherwise only an urgent one cuts the pause short.
    if ((urgent || this.#hasGivenUp) && this.#socket.isPausing) this.#socket.reconnect();
    return new Promise((resolve, reject) => {
      this.#waiting.add({ resolve, reject });
    });
  }

  get #hasGivenUp(): boolean {
    return this.#socket.retryCount >= (this.#options.maxRetries ?? Infinity);
  }

  #send(method: string, params: unknown, options: RequestOptions): Promise<unknown> {
    const { timeoutMs = 600_000 } = options;
    const deadlineAt = this.#timers.now() + timeoutMs;
    const id = ++this.#lastId;
    return new Promise((resolve, reject) => {
      // Entered before sending, so that the answer finds its request.
      this.#pending.set(id, { ...options, method, deadlineAt, resolve, reject });
      this.#socket.send(JSON.stringify({ jsonrpc: "2.0", id, method, params }));
    });
  }

  #onOpen(): void {
    // A new object for each connection; #verify compares it by identity to tell whether its
    // connection is still the current one.
    this.#connection = { verified: false };
    void this.#verify(this.#connection, 3);
  }

  /** A connection that doesn't answer is given up for a new one. */
  async #verify(connection: { verified: boolean }, tries: number): Promise<void> {
    const isCurrent = () => this.#connection === connection;
    try {
      const { sleep } = this.#timers;
      // Retrying stops once the connection was replaced, as further pings would go over the new
      // one.
      await retry(() => this.#ping(), { tries, pauseMs: 1000, growth: 1, sleep, retryable: isCurrent });
    } catch (error) {
      // A late failure of an old connection must not close its successor.
      if (!isCurrent()) return;
      console.warn("[JsonRpcWebSocketTransport] Ping failed after all retries:", errorMessageOf(error));
      this.#socket.reconnect();
      return;
    }
    // Later pings of a verified connection end here, so "connected" is emitted once for each
    // connection.
    if (!isCurrent() || connection.verified) return;
    connection.verified = true;
    for (const { resolve } of this.#takeWaiting()) resolve(undefined);
    this.events.emit("connected");
  }

  #ping(): Promise<unknown> {
    // The deadline of the request is noticed only by a check, every 5 s: for a ping sent 1 s after
    // a check that would be 9 s after sending. The limit below fails it after 5 s, while the
    // deadline sees to it that the entry leaves #pending.
    const pong = this.#send("ping", undefined, { timeoutMs: pongTimeoutMs });
    return this.#timers.limit(pong, pongTimeoutMs, "Pong timeout");
  }

  #onMessage(data: unknown): void {
    if (typeof data !== "string") return;
    // Noted before parsing: any text shows that the service is there, even if it can't be read.
    this.#lastFrameAt = this.#timers.now();
    const frame = tryParseJson(data);
    const response = readResponse(frame);
    const notification = response ? undefined : readNotification(frame);
    if (response) this.#onResponse(response);
    else if (notification) this.events.emit("notification", notification);
    else console.error("[JsonRpcWebSocketTransport] Failed to parse message:", data);
  }

  #onResponse({ id, result, error, done }: Read<typeof readResponse>): void {
    const request = this.#pending.get(id);
    const hasFailed = error !== undefined && error !== null;
    // An answer to a request that has already ended is ignored. An interim answer keeps the
    // request open, unless it carries an error; an error of null counts as none.
    if (!request || (done === false && !hasFailed)) return;
    this.#pending.delete(id);
    if (!hasFailed) return request.resolve(result);
    const { code, message } = fieldsOf(error);
    // A plain Error, unlike the ConnectionError for lost connections and timeouts. For { code: 7,
    // message: "x" } it reads "JSON-RPC Error 7: x".
    request.reject(new Error(`JSON-RPC Error ${numberOf(code) ?? 0}: ${textOf(message) ?? ""}`));
  }

  #onClose({ code, reason, wasClean }: SocketClosing): void {
    console.warn("[JsonRpcWebSocketTransport] WebSocket closed", { code, reason, wasClean });
    this.#connection = undefined;
    this.events.emit("disconnected");

    const now = this.#timers.now();
    for (const request of this.#pending.values()) {
      if (request.reconnectTimeoutMs === undefined) continue;
      // Later losses don't extend the deadline. With a limit of 60 s, a loss at 0 s and another at
      // 40 s, the request still ends at 60 s, unless it was answered before.
      request.reconnectDeadlineAt ??= now + request.reconnectTimeoutMs;
    }
    this.#rejectExpired();
    if (this.#hasGivenUp) {
      console.error("[JsonRpcWebSocketTransport] Max reconnect attempts reached");
      this.#rejectAll("WebSocket reconnection failed", "WebSocket connection failed");
      return;
    }
    const { maxRetries = Infinity } = this.#options;
    // Names the attempt to come: after the first loss, with 15 retries allowed, it is 1/15.
    const attempt = `${this.#socket.retryCount + 1}/${maxRetries === Infinity ? "∞" : maxRetries}`;
    console.info(
      `[JsonRpcWebSocketTransport] WebSocket disconnected, reconnecting... (attempt ${attempt}, pending=${this.#pending.size})`,
    );
  }

  #check(): void {
    const now = this.#timers.now();
    // Comes before the deadlines and the silence are looked at, since both compare with times
    // taken before the clock was set back.
    if (now < this.#lastCheckAt) this.#turnBack(this.#lastCheckAt - now);
    this.#rejectExpired();
    // Checks are normally 5 s apart. After a gap of over 90 s the connection is checked even if
    // nothing is due.
    const hasSlept = now - this.#lastCheckAt > sleptMs;
    const isDue = this.#pending.size > 0 || this.#options.expectsFrames?.();
    const isSilent = isDue && now - this.#lastFrameAt > suspiciousSilenceMs;
    this.#lastCheckAt = now;
    // During the ordinary pause between attempts silence changes nothing, so the growing pauses
    // are kept. Once the retries are used up, it starts a new attempt, but not for a user who is
    // signed out.
    const mustAct = this.#socket.isOpen || (this.#hasGivenUp && !this.#socket.isSignedOut);
    if (hasSlept || (isSilent && mustAct)) this.checkConnection();
  }

  /** The clock has been set back, and nobody is to wait longer for that. */
  #turnBack(ms: number): void {
    // If the last check was at 100,000 and it is now 40,000, everything moves by 60,000: a
    // deadline of 130,000 becomes 70,000 and is still 30,000 ahead.
    this.#lastFrameAt -= ms;
    for (const request of this.#pending.values()) {
      request.deadlineAt -= ms;
      if (request.reconnectDeadlineAt !== undefined) request.reconnectDeadlineAt -= ms;
    }
  }

  #rejectExpired(): void {
    const now = this.#timers.now();
    for (const [id, { method, deadlineAt, reconnectDeadlineAt = Infinity, reject }] of this.#pending) {
      if (now < Math.min(deadlineAt, reconnectDeadlineAt)) continue;
      this.#pending.delete(id);
      // When both deadlines have passed, the interruption is named as the reason.
      const reason =
        now >= reconnectDeadlineAt ? "Connection interrupted while waiting for" : "Request timeout:";
      reject(new ConnectionError(`${reason} ${method}`));
    }
  }

  #takeWaiting(): Pick<PendingRequest, "resolve" | "reject">[] {
    // Copied and cleared before anyone is told, so a request that begins to wait afterwards
    // belongs to the next connection.
    const waiting = [...this.#waiting];
    this.#waiting.clear();
    return waiting;
  }

  /**
   * Requests that were sent and those still waiting for a connection get different messages, as
   * only the former may have reached the service.
   */
  #rejectAll(forSent: string, forWaiting: string): void {
    const sent = [...this.#pending.values()];
    this.#pending.clear();
    for (const { reject } of sent) reject(new ConnectionError(forSent));
    for (const { reject } of this.#takeWaiting()) reject(new ConnectionError(forWaiting));
  }
}
