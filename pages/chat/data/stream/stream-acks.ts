import type { Dispose } from "#/base/lifetime";
import type { StreamAck } from "#/contracts/chat-socket";
import type { Clock } from "./clock";

/** So many conversations don't wait for the timer. */
const FLUSH_THRESHOLD = 20;
const FLUSH_INTERVAL_MS = 1000;

/** Collects what was received safely, and tells the service about once a second. What can't be sent is sent later. */
export class StreamAcks {
  readonly #send: (acks: readonly StreamAck[]) => Promise<boolean>;
  readonly #clock: Clock;
  /** The highest number of each conversation. */
  readonly #pending = new Map<string, number>();
  #stopTimer: Dispose | undefined;

  /** `send` tells whether the service has taken them. */
  constructor(send: (acks: readonly StreamAck[]) => Promise<boolean>, clock: Clock) {
    this.#send = send;
    this.#clock = clock;
  }

  add(conversationId: string, seq: number): void {
    this.#pending.set(conversationId, Math.max(seq, this.#pending.get(conversationId) ?? -1));
    if (this.#pending.size >= FLUSH_THRESHOLD) void this.#flush();
    else this.#schedule();
  }

  #schedule(): void {
    this.#stopTimer ??= this.#clock.after(FLUSH_INTERVAL_MS, () => void this.#flush());
  }

  async #flush(): Promise<void> {
    this.#stopTimer?.();
    this.#stopTimer = undefined;
    const acks = [...this.#pending].map(([conversationId, seq]) => ({ conversationId, seq }));
    this.#pending.clear();
    if (await this.#send(acks)) return;
    for (const { conversationId, seq } of acks) {
      this.#pending.set(conversationId, Math.max(seq, this.#pending.get(conversationId) ?? -1));
    }
    this.#schedule();
  }
}
