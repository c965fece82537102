import type { Disposable, Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { growingPause } from "#/base/retry";
import { type Clock, systemClock } from "#/pages/client/clock";
import { RequestError } from "#/pages/client/request-error";

/** What is used of a web socket. */
export type Socket = Pick<
  WebSocket,
  "readyState" | "send" | "close" | "onopen" | "onmessage" | "onerror" | "onclose"
>;

export type SocketClosing = Pick<CloseEvent, "code" | "reason" | "wasClean">;

interface SocketListener {
  onOpen(): void;
  onMessage(data: unknown): void;
  /** Called when the next attempt is already counted. */
  onClose(closing: SocketClosing): void;
  onError(error: unknown): void;
}

const defaults = {
  minReconnectionDelay: 1000,
  maxReconnectionDelay: 30_000,
  reconnectionDelayGrowFactor: 1.3,
  maxRetries: Infinity,
  /** How long an attempt may take to open. Finding the address may take as long again. */
  connectionTimeout: 20_000,
  openSocket: (url: string): Socket => new WebSocket(url),
  clock: systemClock as Clock,
};

export type ReconnectionOptions = Partial<typeof defaults>;

const OPEN = 1;
/** A connection that has lasted so long has proved itself: the pauses begin anew after it. */
const provedAfterMs = 5000;

/** A web socket that opens again whenever it closes, with growing pauses, until it has tried often enough. */
export class ReconnectingSocket implements Disposable {
  readonly #resolveUrl: () => Promise<string>;
  readonly #listener: SocketListener;
  readonly #options: typeof defaults;
  #socket: Socket | undefined;
  /** Below 0 before the first attempt of a cycle. */
  #retryCount = -1;
  /** The pause before an attempt, then its limit, then the time until it has proved itself. */
  #stopTimer: Dispose = noop;
  #attempt: symbol | undefined;
  #isSignedOut = false;

  constructor(
    resolveUrl: () => Promise<string>,
    listener: SocketListener,
    options: ReconnectionOptions = {},
  ) {
    this.#resolveUrl = resolveUrl;
    this.#listener = listener;
    this.#options = { ...defaults, ...options };
    this.#schedule();
  }

  get isOpen(): boolean {
    return this.#socket?.readyState === OPEN;
  }

  /** True between two attempts, and after the last one. */
  get isPausing(): boolean {
    return !this.#attempt;
  }

  /** The last attempt was turned away for want of a session. */
  get isSignedOut(): boolean {
    return this.#isSignedOut;
  }

  get retryCount(): number {
    return Math.max(this.#retryCount, 0);
  }

  /** Without an open connection the text is lost. */
  send(text: string): void {
    if (this.isOpen) this.#socket!.send(text);
  }

  /** Begins a new cycle at once, with a fresh connection in place of the one that there is. */
  reconnect(): void {
    this.#retryCount = -1;
    if (this.isPausing) this.#schedule();
    else this.#lose({ code: 1000, reason: "", wasClean: true });
  }

  dispose(): void {
    this.#letGo();
  }

  #schedule(): void {
    this.#stopTimer();
    const { clock, maxRetries, ...options } = this.#options;
    if (this.#retryCount >= maxRetries) return;
    this.#retryCount++;
    const pause = growingPause(this.#retryCount, {
      pauseMs: options.minReconnectionDelay,
      growth: options.reconnectionDelayGrowFactor,
      maxPauseMs: options.maxReconnectionDelay,
    });
    this.#stopTimer = clock.after(this.#retryCount === 0 ? 0 : pause, () => void this.#open());
  }

  async #open(): Promise<void> {
    const attempt = (this.#attempt = Symbol("attempt"));
    try {
      this.#limitAttempt();
      const url = await this.#resolveUrl();
      if (this.#attempt !== attempt) return;
      this.#limitAttempt();
      this.#use(this.#options.openSocket(url));
    } catch (error) {
      if (this.#attempt !== attempt) return;
      // Whoever is signed out stays so, however often they try.
      this.#isSignedOut = error instanceof RequestError && error.status === 401;
      if (this.#isSignedOut) this.#retryCount = this.#options.maxRetries;
      this.#lose({ code: 1006, reason: "", wasClean: false }, error);
    }
  }

  #limitAttempt(): void {
    this.#stopTimer();
    this.#stopTimer = this.#options.clock.after(this.#options.connectionTimeout, () =>
      this.#lose({ code: 1006, reason: "timeout", wasClean: false }, new Error("timeout")),
    );
  }

  #use(socket: Socket): void {
    this.#socket = socket;
    socket.onopen = () => {
      this.#stopTimer();
      this.#stopTimer = this.#options.clock.after(provedAfterMs, () => {
        this.#retryCount = 0;
      });
      this.#listener.onOpen();
    };
    socket.onmessage = ({ data }) => this.#listener.onMessage(data);
    socket.onerror = (error) => this.#listener.onError(error); // its closing follows
    socket.onclose = (closing) => this.#lose(closing);
  }

  #lose(closing: SocketClosing, error?: unknown): void {
    this.#letGo();
    this.#schedule();
    this.#listener.onClose(closing);
    if (error) this.#listener.onError(error);
  }

  #letGo(): void {
    this.#stopTimer();
    this.#attempt = undefined;
    const socket = this.#socket;
    this.#socket = undefined;
    if (!socket) return;
    socket.onopen = socket.onmessage = socket.onclose = null;
    socket.onerror = noop; // closing a socket that hasn't opened is an error to some
    socket.close();
  }
}
