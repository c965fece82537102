import type { Dispose } from "#/base/lifetime";
import type { ChatMessageRecord } from "#/contracts/chat-data/message";
import type {
  ChatNotificationName,
  ChatNotificationParams,
  ReplayedRange,
  ReplayMeta,
  WireChatMessage,
} from "#/contracts/chat-socket";

type ConversationEvent = Exclude<ChatNotificationName, "projectFilesUpdated" | "connected">;
type EventData<Name extends ConversationEvent> = ChatNotificationParams<Name>["data"];

/** What a stream must remember to go on after a restart, even after a kill. */
export interface StreamRecord {
  /** No event has been sent with this number or a higher one. */
  readonly nextSeq: number;
  /** The messages of the newest turn. */
  readonly turn?: { readonly userMessageId: string; readonly replyId: string };
  /** That turn is under way. */
  readonly answering: boolean;
}

export interface NumberedFrame {
  readonly seq: number;
  readonly text: string;
}

/** Numbers are reserved in blocks, so that the state is saved once in so many events. */
const reservedAtOnce = 1000;

interface StreamParts {
  readonly conversationId: string;
  readonly record: StreamRecord;
  /** How many events can be replayed. */
  readonly bufferSize: () => number;
  readonly messageOf: (messageId: string) => ChatMessageRecord | undefined;
  readonly now: () => number;
  readonly save: (record: StreamRecord) => void;
}

/**
 * The numbered events of one conversation. The newest are kept for clients that missed some; whoever missed more gets
 * the changed messages whole, so that nobody is left with a text that has holes.
 */
export class ConversationStream {
  readonly #parts: StreamParts;
  readonly #followers = new Set<(frame: NumberedFrame) => void>();
  readonly #buffer: NumberedFrame[] = [];
  /** The number of the last event about each message, since the start of this process. */
  readonly #changed = new Map<string, number>();
  #cleared: { seq: number; fromMessageId: string } | undefined;
  #record: StreamRecord;
  #nextSeq: number;

  constructor(parts: StreamParts) {
    this.#parts = parts;
    this.#record = parts.record;
    this.#nextSeq = parts.record.nextSeq;
    const { turn } = parts.record;
    if (turn) for (const id of [turn.userMessageId, turn.replyId]) this.#changed.set(id, this.#nextSeq - 1);
  }

  /** Every event from now on goes to the follower too. */
  follow(follower: (frame: NumberedFrame) => void): Dispose {
    this.#followers.add(follower);
    return () => void this.#followers.delete(follower);
  }

  beginTurn(turn: StreamRecord["turn"]): void {
    this.#save({ nextSeq: this.#nextSeq + reservedAtOnce, turn, answering: true });
  }

  endTurn(): void {
    this.#save({ ...this.#record, nextSeq: this.#nextSeq, answering: false });
  }

  publish<Name extends ConversationEvent>(name: Name, data: EventData<Name>): void {
    const seq = this.#nextSeq++;
    if (seq >= this.#record.nextSeq) this.#save({ ...this.#record, nextSeq: seq + reservedAtOnce });
    if (name === "clearMessages") this.#cleared = { seq, ...(data as EventData<"clearMessages">) };
    const { id, messageId = id } = data as { id?: string; messageId?: string };
    if (messageId) this.#changed.set(messageId, seq);

    const frame = this.#frame(name, data, seq, "event");
    this.#buffer.push(frame);
    const surplus = this.#buffer.length - this.#parts.bufferSize();
    if (surplus > 0) this.#buffer.splice(0, surplus);
    for (const follower of this.#followers) follower(frame);
  }

  /** What came after the client's last event, and how to describe it. */
  replay(lastSeq: number): { frames: NumberedFrame[]; range: ReplayedRange } {
    const { conversationId } = this.#parts;
    const { turn, answering } = this.#record;
    const missed = this.#buffer.filter((frame) => frame.seq > lastSeq);
    const isUpToDate = lastSeq >= this.#nextSeq - 1;
    const isComplete = isUpToDate || (lastSeq >= 0 && missed[0]?.seq === lastSeq + 1);
    const frames = isComplete ? missed : this.#changesSince(lastSeq);
    return {
      frames,
      range: {
        conversationId,
        fromSeq: frames[0]?.seq ?? lastSeq + 1,
        toSeq: frames.at(-1)?.seq ?? Math.max(lastSeq, this.#nextSeq - 1),
        count: frames.length,
        ...(!isComplete && lastSeq >= 0 && { truncated: true }),
        ...(turn &&
          (answering
            ? { streamState: "active", activeUserMessageId: turn.userMessageId }
            : { streamState: "completed", lastCompletedUserMessageId: turn.userMessageId })),
      },
    };
  }

  /** The messages that changed, as they are now, under the newest numbers. */
  #changesSince(lastSeq: number): NumberedFrame[] {
    const events: ((seq: number) => NumberedFrame)[] = [];
    const cleared = this.#cleared;
    if (cleared && cleared.seq > lastSeq) {
      const { fromMessageId } = cleared;
      events.push((seq) => this.#frame("clearMessages", { fromMessageId }, seq, "whole"));
    }
    for (const [messageId, seq] of this.#changed) {
      const message = seq > lastSeq && this.#parts.messageOf(messageId);
      if (message) events.push((number) => this.#frame("message", toWire(message), number, "whole"));
    }
    return events.map((event, index) => event(this.#nextSeq - events.length + index));
  }

  #frame<Name extends ConversationEvent>(
    method: Name,
    data: EventData<Name>,
    seq: number,
    kind: string,
  ): NumberedFrame {
    const { conversationId, now } = this.#parts;
    const meta: ReplayMeta = { seq, eventId: `${kind}-${seq}`, emittedAt: now() };
    return { seq, text: JSON.stringify({ jsonrpc: "2.0", method, params: { conversationId, data, meta } }) };
  }

  #save(record: StreamRecord): void {
    this.#record = record;
    this.#parts.save(record);
  }
}

/** A stored message as the stream carries it. */
export function toWire({ messageId: id, role, parts, metadata }: ChatMessageRecord): WireChatMessage {
  return role === "user"
    ? { id, role, metadata: metadata ?? {}, parts }
    : { id, role, userMessageId: metadata?.userMessageId as string | undefined, parts };
}
