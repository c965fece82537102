import type { ChatMessageRecord } from "#/contracts/chat-data/message";
import type { ChatPart, ChatPartKind, ChatPartOf } from "#/contracts/chat-data/part";
import type { Clock } from "../service";
import type { ConversationStream } from "./conversation-stream";

/** Kinds whose parts are told apart by their id, so that a later one takes the place of an earlier one. */
const keyedKinds: readonly ChatPartKind[] = [
  "text",
  "thinking",
  "tool-call",
  "request",
  "todo-list",
  "deep-research-start",
  "deep-research-part",
  "deep-research-complete",
  "sub-task-start",
  "sub-task-complete",
];

/** Writes one reply: each change goes into the stored message and to the clients, so that both stay equal. */
export class ReplyWriter {
  readonly #messages: Map<string, ChatMessageRecord>;
  readonly #message: ChatMessageRecord;
  readonly #stream: ConversationStream;
  readonly #clock: Clock;

  constructor(
    messages: Map<string, ChatMessageRecord>,
    message: ChatMessageRecord,
    stream: ConversationStream,
    clock: Clock,
  ) {
    this.#messages = messages;
    this.#message = message;
    this.#stream = stream;
    this.#clock = clock;
  }

  get messageId(): string {
    return this.#message.messageId;
  }

  get parts(): readonly ChatPart[] {
    return this.#message.parts;
  }

  /** Adds a part, or puts it in the place of the earlier one with its kind and id. */
  put(part: ChatPart): void {
    const index = this.#indexOf(part);
    if (index < 0) this.#message.parts.push(part);
    else this.#message.parts[index] = part;
    this.#store();
    this.#stream.publish("part", { messageId: this.messageId, part });
  }

  /** Appends text to a part that was put before. */
  grow(part: ChatPartOf<"text" | "thinking">, delta: string): void {
    const index = this.#indexOf(part);
    const stored = this.#message.parts[index] as typeof part;
    this.#message.parts[index] = { ...stored, text: stored.text + delta };
    this.#store();
    const { kind, id: partId = "" } = part;
    this.#stream.publish("delta", { messageId: this.messageId, partId, kind, delta });
  }

  /** Ends the reply unless it has ended, with whatever in it is still under way. */
  end(end: Omit<ChatPartOf<"complete">, "kind">): void {
    const last = this.parts.at(-1);
    if (last?.kind === "error" || last?.kind === "complete") return;
    for (const part of [...this.parts]) {
      const closed = this.#close(part, end.reason);
      if (closed) this.put(closed);
    }
    this.put({ kind: "complete", ...end });
  }

  /** What closes a part that is still under way. Only a reply that ends well leaves tools running. */
  #close(part: ChatPart, reason: ChatPartOf<"complete">["reason"]): ChatPart | undefined {
    if (part.kind === "text" || part.kind === "thinking")
      return part.done ? undefined : { ...part, done: true };
    if (reason === "normal") return undefined;
    if (part.kind === "tool-call" && part.status === "running") return { ...part, status: "aborted" };
    if (part.kind === "deep-research-part" && part.status === "running")
      return { ...part, status: "aborted" };
    if (part.kind !== "sub-task-start") return undefined;
    const end = { kind: "sub-task-complete", id: part.id, agentId: part.id, reason } as const;
    return this.#indexOf(end) < 0 ? end : undefined;
  }

  #indexOf(part: ChatPart): number {
    if (!("id" in part) || part.id === undefined || !keyedKinds.includes(part.kind)) return -1;
    return this.#message.parts.findLastIndex(
      (other) => other.kind === part.kind && "id" in other && other.id === part.id,
    );
  }

  #store(): void {
    if (!this.#messages.has(this.messageId)) return; // deleted meanwhile
    this.#message.updatedAt = this.#clock.now();
    this.#messages.set(this.#message.messageId, this.#message);
  }
}
