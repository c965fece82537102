import { errorMessageOf } from "#/base/error-message";
import { retry } from "#/base/retry";
import type { StreamCursor } from "#/contracts/chat-socket";
import type { Timers } from "#/pages/client/clock";
import { ConnectionError } from "#/pages/client/connection-error";
import type { ConversationStreams } from "./conversation-streams";
import type { JsonRpcWebSocketTransport } from "./json-rpc-transport";
import { isMethodNotFoundError } from "./method-not-found";
import { lacksEvents } from "./stream-state";

interface ResumeOptions {
  readonly request: JsonRpcWebSocketTransport["request"];
  readonly streams: ConversationStreams;
  readonly timers: Timers;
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

  /**
   * Some conversations, while the connection stands. Ends when all that the service has sent of them until now has arrived,
   * and fails only when the connection is lost meanwhile.
   */
  async resume(conversationIds: readonly string[]): Promise<void> {
    const { request, streams } = this.#options;
    let unknown = conversationIds;
    try {
      const cursors = conversationIds.map((conversationId) => ({
        conversationId,
        lastSeq: streams.of(conversationId).state.cursor,
      }));
      const known = this.#isSupported ? await this.#resume(cursors) : new Set();
      unknown = conversationIds.filter((id) => !known.has(id));
    } catch (error) {
      if (error instanceof ConnectionError) throw error;
      this.#isSupported = !isMethodNotFoundError(error);
      const details = { conversationId: conversationIds.join(), error };
      console.warn("[JsonRpcChatBackendGateway] failed to resume conversation binding", details);
    }
    if (unknown.length === 0) return;
    await request("ping", undefined, { reconnectTimeoutMs: 0 });
    for (const stream of unknown.map((id) => streams.of(id))) {
      if (lacksEvents(stream.state)) stream.giveUp("gap");
    }
  }

  /** Answers of which conversations the service knows the stream. */
  async #resume(cursors: StreamCursor[]): Promise<ReadonlySet<string>> {
    const { request, streams } = this.#options;
    const { replayed } = await request("chat.resumeStream", { cursors }, { reconnectTimeoutMs: 0 });
    for (const range of replayed) {
      if (range.truncated) {
        const { conversationId, fromSeq, toSeq } = range;
        console.warn(
          `[JsonRpcChatBackendGateway] Replay truncated for conversation ${conversationId}, fromSeq=${fromSeq}, toSeq=${toSeq}`,
        );
      }
      streams.of(range.conversationId).resume(range);
    }
    return new Set(replayed.map(({ conversationId }) => conversationId));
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
    for (const { conversationId } of cursors) this.#options.streams.of(conversationId).giveUp("resumeFailed");
  }
}

/** What the service's own failures say when they may pass. */
function isTransient(error: unknown): boolean {
  return /timeout|temporarily unavailable|redis|econnreset|etimedout|connection reset/i.test(
    errorMessageOf(error),
  );
}
