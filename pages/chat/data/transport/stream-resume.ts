import { errorMessageOf } from "#/base/error-message";
import { retry } from "#/base/retry";
import { singleFlight } from "#/base/single-flight";
import type { ReplayedRange, StreamCursor } from "#/contracts/chat-socket";
import type { Timers } from "#/pages/client/clock";
import type { ConversationStreams } from "./conversation-streams";
import type { JsonRpcWebSocketTransport } from "./json-rpc-transport";
import { isMethodNotFoundError } from "./method-not-found";

interface ResumeOptions {
  readonly request: JsonRpcWebSocketTransport["request"];
  readonly streams: ConversationStreams;
  readonly timers: Timers;
  readonly onResumed: (range: ReplayedRange) => void;
}

const RESUME_TIMEOUT_MS = 15_000;
const RESUME_TRIES = 3;

/** Has the service go on where this client stopped. What was missed comes as ordinary events, before the answer. */
export class StreamResume {
  readonly #options: ResumeOptions;
  #isSupported = true;

  constructor(options: ResumeOptions) {
    this.#options = options;
  }

  /** After a new connection, which `isCurrent` tells from the next one. */
  async resumeAll(isCurrent: () => boolean): Promise<void> {
    const { streams, timers } = this.#options;
    const cursors = streams.followed;
    if (!this.#isSupported || cursors.length === 0) return;
    try {
      await retry(() => timers.limit(this.#resume(cursors), RESUME_TIMEOUT_MS, "resume stream timed out"), {
        tries: RESUME_TRIES,
        pauseMs: 500,
        maxPauseMs: 3000,
        sleep: timers.sleep,
        retryable: (error) => isCurrent() && isTransient(error),
        onRetry: (error, attempt) => {
          const count = `${attempt}/${RESUME_TRIES}`;
          console.warn(
            `[JsonRpcChatBackendGateway] resume stream transient failure, retrying (${count})`,
            error,
          );
        },
      });
    } catch (error) {
      if (isCurrent()) this.#onFailed(cursors, error);
    }
  }

  /** One conversation that is opened while the connection stands. */
  readonly resumeOne = singleFlight(async (conversationId: string): Promise<void> => {
    const { cursor } = this.#options.streams.get(conversationId);
    try {
      await this.#resume([{ conversationId, lastSeq: cursor }]);
    } catch (error) {
      console.warn("[JsonRpcChatBackendGateway] failed to resume conversation binding", {
        conversationId,
        error,
      });
    }
  });

  async #resume(cursors: StreamCursor[]): Promise<void> {
    const { request, streams, onResumed } = this.#options;
    const { replayed } = await request("chat.resumeStream", { cursors }, { reconnectTimeoutMs: 0 });
    for (const range of replayed) {
      if (range.truncated) {
        const { conversationId, fromSeq, toSeq } = range;
        console.warn(
          `[JsonRpcChatBackendGateway] Replay truncated for conversation ${conversationId}, fromSeq=${fromSeq}, toSeq=${toSeq}`,
        );
      }
      onResumed(range);
      streams.resume(range);
    }
  }

  #onFailed(cursors: readonly StreamCursor[], error: unknown): void {
    if (isMethodNotFoundError(error)) {
      this.#isSupported = false;
      console.warn("[JsonRpcChatBackendGateway] chat.resumeStream not supported, fallback to legacy mode");
      return;
    }
    console.warn("[JsonRpcChatBackendGateway] resume stream failed:", error);
    // Whoever is signed out can't fetch anything either.
    if (/unauthorized/i.test(errorMessageOf(error))) return;
    for (const { conversationId, lastSeq } of cursors) {
      this.#options.streams.owe(conversationId, { reason: "resumeFailed", fromSeq: lastSeq + 1 });
    }
  }
}

/** What the service's own failures say when they may pass. */
function isTransient(error: unknown): boolean {
  return /timeout|temporarily unavailable|redis|econnreset|etimedout|connection reset/i.test(
    errorMessageOf(error),
  );
}
