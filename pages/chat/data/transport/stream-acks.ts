import { isRecent } from "#/base/is-recent";
import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import type { StreamAck } from "#/contracts/chat-socket";
import type { Clock } from "#/pages/client/clock";
import { type ChatLocalWal, isLogged } from "./chat-local-wal";
import type { JsonRpcWebSocketTransport } from "./json-rpc-transport";
import { isMethodNotFoundError } from "./method-not-found";
import type { StreamedEvent } from "./stream-events";

interface AcksOptions {
  readonly request: JsonRpcWebSocketTransport["request"];
  /** Fails when there will be no connection any more. */
  readonly whenConnected: () => Promise<void>;
  readonly wal: ChatLocalWal;
  readonly clock: Clock;
  /** What must be stored before the service hears that it has arrived. */
  readonly beforeSend: () => void;
}

/** So many conversations don't wait for the timer. */
const FLUSH_THRESHOLD = 20;
const FLUSH_INTERVAL_MS = 1000;
const SOFT_ACK_INTERVAL_MS = 10_000;
/** A fuller log means that the service is behind with what it should store. */
const WAL_PRESSURE_RATIO = 0.7;

/** Tells the service, about once a second, what was received safely. What can't be sent is sent later. */
export class StreamAcks {
  readonly #options: AcksOptions;
  /** The highest number of each conversation. */
  readonly #pending = new Map<string, number>();
  readonly #softAckAt = new Map<string, number>();
  #activeConversationId: string | undefined;
  #stopTimer: Dispose | undefined;
  #isSupported = true;

  constructor(options: AcksOptions) {
    this.#options = options;
  }

  setActiveConversation(conversationId: string | undefined): void {
    this.#activeConversationId = conversationId;
    if (conversationId === undefined) this.#softAckAt.clear();
  }

  /** An event has arrived, and has been logged if it is to be. */
  consider(event: StreamedEvent, seq: number): void {
    if (!this.#isSupported || !this.#isDue(event)) return;
    this.#add({ conversationId: event.conversationId, seq });
    if (this.#pending.size >= FLUSH_THRESHOLD) void this.#flush();
    else this.#schedule();
  }

  /** The end of every reply; of the open conversation also, now and then, what is logged. */
  #isDue(event: StreamedEvent): boolean {
    const { kind, conversationId } = event;
    if (kind === "part" && event.data.part.kind === "complete") return true;
    if (conversationId !== this.#activeConversationId || !isLogged(kind)) return false;
    const { wal, clock } = this.#options;
    if (wal.usage(conversationId) >= WAL_PRESSURE_RATIO) return false;
    const now = clock.now();
    if (isRecent(this.#softAckAt.get(conversationId) ?? -Infinity, SOFT_ACK_INTERVAL_MS, now)) return false;
    this.#softAckAt.set(conversationId, now);
    return true;
  }

  #add({ conversationId, seq }: StreamAck): void {
    this.#pending.set(conversationId, Math.max(seq, this.#pending.get(conversationId) ?? -1));
  }

  #schedule(): void {
    this.#stopTimer ??= this.#options.clock.after(FLUSH_INTERVAL_MS, () => void this.#flush());
  }

  async #flush(): Promise<void> {
    this.#stopTimer?.();
    this.#stopTimer = undefined;
    if (!this.#isSupported || this.#pending.size === 0) return;
    const acks = [...this.#pending].map(([conversationId, seq]) => ({ conversationId, seq }));
    this.#pending.clear();
    const { request, whenConnected, wal, beforeSend } = this.#options;
    beforeSend();
    try {
      await request("chat.ackStream", { acks });
      for (const { conversationId, seq } of acks) wal.pruneThroughSeq(conversationId, seq);
    } catch (error) {
      if (isMethodNotFoundError(error)) {
        this.#isSupported = false;
        console.warn("[JsonRpcChatBackendGateway] chat.ackStream not supported, fallback to legacy mode");
        return;
      }
      for (const ack of acks) this.#add(ack);
      // To ask for a connection each second would never end for whoever is signed out.
      await whenConnected().catch(noop);
      this.#schedule();
    }
  }
}
