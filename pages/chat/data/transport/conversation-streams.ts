import type { StreamCursor } from "#/contracts/chat-socket";
import { ConversationStream, type StreamSurroundings } from "./conversation-stream";

/** The streams of all conversations that were heard of here. */
export class ConversationStreams {
  readonly #surroundings: StreamSurroundings;
  readonly #all = new Map<string, ConversationStream>();
  #connectionCount = 0;

  constructor(surroundings: Omit<StreamSurroundings, "connectionCount">) {
    this.#surroundings = { ...surroundings, connectionCount: () => this.#connectionCount };
  }

  /** How far each conversation was received. */
  get cursors(): StreamCursor[] {
    return this.followed.filter(({ lastSeq }) => lastSeq >= 0);
  }

  /** The same with the conversations that are held here, but have had no event yet. */
  get followed(): StreamCursor[] {
    return [...this.#all]
      .filter(([, { state }]) => state.phase !== "cold" || state.cursor >= 0)
      .map(([conversationId, { state }]) => ({ conversationId, lastSeq: state.cursor }));
  }

  get hasReplyUnderWay(): boolean {
    return [...this.#all.values()].some(({ isAnswering }) => isAnswering);
  }

  of(conversationId: string): ConversationStream {
    let stream = this.#all.get(conversationId);
    if (!stream) {
      stream = new ConversationStream(conversationId, this.#surroundings);
      this.#all.set(conversationId, stream);
    }
    return stream;
  }

  /** There is a new connection, and the service has been asked over it how far it is. */
  reconnect(): void {
    this.#connectionCount++;
    for (const stream of this.#all.values()) stream.reconnect();
  }

  checkSilence(): void {
    for (const stream of this.#all.values()) stream.checkSilence();
  }
}
