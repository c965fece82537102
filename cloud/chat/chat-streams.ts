import type { CloudContext } from "../service";
import { ConversationStream, type StreamRecord } from "./conversation-stream";
import { Conversations } from "./conversations";
import { ReplyWriter } from "./reply-writer";

/** What a reply says that the end of the service cut off. Clients know this text. */
export const shutDownMessage = "Interrupted because the server shut down.";

interface StoredStream extends StreamRecord {
  readonly userId: string;
  readonly conversationId: string;
}

/** The streams of all conversations. */
export class ChatStreams {
  readonly #context: CloudContext;
  readonly #conversations: Conversations;
  readonly #bufferSize: () => number;
  readonly #records: Map<string, StoredStream>;
  readonly #streams = new Map<string, ConversationStream>();

  /** A stream can replay the newest events, as many as `bufferSize` says. */
  constructor(context: CloudContext, bufferSize: () => number) {
    this.#context = context;
    this.#conversations = new Conversations(context);
    this.#bufferSize = bufferSize;
    this.#records = context.state.collection("chat-streams");
    for (const record of [...this.#records.values()]) this.#endInterruptedReply(record);
  }

  of(userId: string, conversationId: string): ConversationStream {
    const key = `${userId}/${conversationId}`;
    let stream = this.#streams.get(key);
    if (!stream) {
      const messages = this.#conversations.messagesOf(userId, conversationId);
      stream = new ConversationStream({
        conversationId,
        record: this.#records.get(key) ?? { nextSeq: 0, answering: false },
        bufferSize: this.#bufferSize,
        messageOf: (messageId) => messages.get(messageId),
        now: () => this.#context.clock.now(),
        save: (record) => void this.#records.set(key, { ...record, userId, conversationId }),
      });
      this.#streams.set(key, stream);
    }
    return stream;
  }

  /** The user's conversations in which a reply is being written. */
  running(userId: string): string[] {
    const records = [...this.#records.values()].filter(
      (record) => record.userId === userId && record.answering,
    );
    return records.map(({ conversationId }) => conversationId);
  }

  /** After a kill no client should wait for the rest of a reply. */
  #endInterruptedReply({ userId, conversationId, turn, answering }: StoredStream): void {
    if (!this.#conversations.of(userId).has(conversationId)) {
      this.#records.delete(`${userId}/${conversationId}`);
    } else if (answering && turn) {
      const messages = this.#conversations.messagesOf(userId, conversationId);
      const stream = this.of(userId, conversationId);
      const reply = messages.get(turn.replyId);
      if (reply) {
        const writer = new ReplyWriter(messages, reply, stream, this.#context.clock);
        writer.end({ reason: "aborted", abortMessage: shutDownMessage });
      }
      stream.endTurn();
    }
  }
}
