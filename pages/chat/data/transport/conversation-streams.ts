import { noop } from "#/base/noop";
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

  /** Makes sure of conversations that have been silent for long, with one question for all that are soon due. */
  checkSilence(): void {
    if (![...this.#all.values()].some((stream) => stream.isSilent())) return;
    const silent = [...this.#all].filter(([, stream]) => stream.isSilent(0.5));
    for (const [, stream] of silent) stream.noteCheck();
    // It fails with the connection, and the next one begins with the same question.
    this.#surroundings.catchUp(...silent.map(([conversationId]) => conversationId)).catch(noop);
  }
}
