/*
 * Writes replies in random steps and keeps what a client may need to catch up with them. `answer`
 * opens a turn and drives it; `end` closes it, also from outside, and the writer notices after its
 * current wait. A change is made to the parts first and then goes through `#publish`, which
 * numbers the event, keeps it for `replay`, records the reply's state for `detail` and passes the
 * frame on. A client can thus catch up by events or by a stored state that lags behind them.
 */
import { sleep } from "#/base/sleep";
import type { ConversationDetail, ConversationRecord } from "#/pages/client/records/conversation";
import type { ChatMessageRecord } from "#/pages/client/records/message";
import type { AskUserQuestionAnswer, ChatPart, ChatPartOf } from "#/pages/client/records/part";
import type { ReplayedRange } from "../transport/method-results";
import type { Random } from "./random";

/**
 * One run of `answer`. The object itself serves as the mark of that run, so a new one is made even
 * for the same user message.
 */
interface Turn {
  readonly userMessageId: string;
  readonly reply: ChatMessageRecord;
  /** What the reply waits for the user to answer. */
  question?: { readonly part: ChatPartOf<"request">; readonly goOn: () => void };
}

const words = [" the", " cat", " sat", "\n", "ha", " 猫", "。", " on it"];

/** A conversation as the service has it, with its events. */
export class ServedConversation {
  /** What every client should show in the end. */
  readonly messages: ChatMessageRecord[] = [];
  record: ConversationRecord;

  readonly #random: Random;
  readonly #notify: (frame: string) => void;
  /** Former states of the replies, since these may be stored later than they are sent. */
  readonly #former: { readonly at: number; readonly reply: ChatMessageRecord; readonly parts: ChatPart[] }[] =
    [];
  /** How many events can be sent again. */
  readonly #replayableCount: number;
  #storedUntil = 0;
  #replayable: { readonly seq: number; readonly frame: string }[] = [];
  readonly #firstSeq: number;
  #nextSeq: number;
  #turn: Turn | undefined;
  #lastCompleted: string | undefined;

  constructor(conversationId: string, random: Random, notify: (frame: string) => void) {
    this.record = { conversationId, userId: "user", chatTools: [], createdAt: 1, updatedAt: 1 };
    this.#random = random;
    // With 5 events kept, even a short gap can no longer be filled and the range is truncated;
    // with 60, most of a reply may still be there.
    this.#replayableCount = random.pick([5, 60]);
    this.#nextSeq = this.#firstSeq = random.pick([0, 1]);
    this.#notify = notify;
  }

  /** The message that is being answered. */
  get answering(): string | undefined {
    return this.#turn?.userMessageId;
  }

  /** What its reply waits for the user to answer. */
  get question(): ChatPartOf<"request"> | undefined {
    return this.#turn?.question?.part;
  }

  /** A reply is stored now and then while it is written; all else at once. */
  detail(lagMs: number): ConversationDetail {
    this.store(lagMs);
    const messages = this.messages.map((message) => {
      if (message.role === "user") return message;
      // Takes the newest state that is old enough. With states from 100, 200 and 300 and a limit
      // of 250, that of 200 is returned; if none is old enough, the reply has no parts yet.
      const former = this.#former.findLast(({ at, reply }) => at <= this.#storedUntil && reply === message);
      return { ...message, parts: former?.parts ?? [] };
    });
    return { conversation: this.record, messages };
  }

  /** Stores what was written until so long ago. */
  store(lagMs: number): void {
    // The limit never moves back, so a fetch with a longer lag can't show less than an earlier
    // fetch or an acknowledgement has made stored.
    this.#storedUntil = Math.max(this.#storedUntil, Date.now() - lagMs);
  }

  /** The events after a client's last one, as far as they are left. */
  replay(lastSeq: number): { readonly frames: readonly string[]; readonly range: ReplayedRange } {
    const missed = this.#replayable.filter(({ seq }) => seq > lastSeq);
    const toSeq = this.#nextSeq - 1;
    const expected = Math.max(lastSeq + 1, this.#firstSeq);
    // Complete if nothing is missing or the first event left is the very next one. With events 11
    // to 70 left, a client at 10 expects 11 and is served whole; one at 5 expects 6 and gets a
    // truncated range; one at 70 expects 71 and gets an empty, complete one.
    const isComplete = expected > toSeq || missed[0]?.seq === expected;
    return {
      frames: missed.map(({ frame }) => frame),
      range: {
        conversationId: this.record.conversationId,
        fromSeq: missed[0]?.seq ?? lastSeq + 1,
        toSeq,
        count: missed.length,
        ...(!isComplete && { truncated: true }),
        ...(this.#turn
          ? { streamState: "active", activeUserMessageId: this.#turn.userMessageId }
          : { streamState: "completed", lastCompletedUserMessageId: this.#lastCompleted }),
      },
    };
  }

  forgetEvents(): void {
    this.#replayable = [];
  }

  /** Removes a message and all after it, unless a reply is being written. */
  clearFrom(index: number): void {
    if (this.#turn) return;
    const [first] = this.messages.splice(index);
    // Names just the first removed message, which stands for those after it too. If the index lies
    // past the end, nothing is removed and no event is sent.
    if (first) this.#publish("clearMessages", { fromMessageId: first.messageId });
  }

  /** Writes a reply, step by step, in place of the one that is being written. Ends with it. */
  async answer(userMessageId: string): Promise<void> {
    this.end("aborted");
    // The next event number makes the id differ each time the same message is answered, as every
    // run publishes at least one event.
    const reply = this.#record(`re-${userMessageId}-${this.#nextSeq}`, "assistant", { userMessageId });
    const turn: Turn = (this.#turn = { userMessageId, reply });
    // Compares the run and not merely whether one exists: after a wait, another `answer` may have
    // put its own turn here, and this writer must not go on beside it.
    const isOver = () => this.#turn !== turn;

    // A message that is answered again keeps its record and its place; a new one is added at the
    // end.
    let question = this.messages.find(({ messageId }) => messageId === userMessageId);
    if (!question) {
      question = this.#record(userMessageId, "user", { turnId: this.messages.length });
      this.messages.push(question);
    }
    const { role, parts, metadata } = question;
    this.#publish("message", { id: userMessageId, role, parts, metadata });
    await this.#think();
    if (isOver()) return;
    // Added only after the first wait. A reply ended before this leaves no message behind, and
    // `end` publishes no closing part for it.
    this.messages.push(reply);
    this.#publish("message", { id: reply.messageId, role: "assistant", userMessageId, parts: [] });

    for (let left = this.#random.between(1, 5); left > 0; left--) {
      await this.#writePart(reply, isOver);
      if (isOver()) return;
    }
    // Half of the replies end normally, a quarter aborted and a quarter with an error.
    const reason = this.#random.pick(["normal", "normal", "aborted", "error"] as const);
    if (reason === "error") this.#set(reply, { kind: "error", errorText: "It failed" });
    this.end(reason);
    await this.#think();
    // Comes after the turn has ended, so another reply may already be under way when the summary
    // is sent.
    this.#publish("summary", { history: { structuredOutputs: [] } });
  }

  /** Ends the reply that is being written. */
  end(reason: ChatPartOf<"complete">["reason"]): void {
    if (!this.#turn) return;
    const { userMessageId, reply, question } = this.#turn;
    // Cleared before `goOn`, so that a writer waiting for the user wakes up, finds its turn over
    // and returns. Without that call its promise, and with it the completion request, would stay
    // open for good.
    this.#turn = undefined;
    this.#lastCompleted = userMessageId;
    if (this.messages.includes(reply)) this.#set(reply, { kind: "complete", reason });
    question?.goOn();
  }

  /** The user says what the reply waits for. */
  answerQuestion(requestId: string, result: AskUserQuestionAnswer[]): void {
    const { reply, question } = this.#turn ?? {};
    if (!reply || question?.part.id !== requestId) throw new Error("No reply waits for this answer");
    // Removed before the writer goes on, so the reply counts as being written again and a second
    // answer to the same question throws.
    delete this.#turn!.question;
    const response = { status: "complete", result } as const;
    this.#set(reply, { ...question.part, done: true, status: "success", response });
    question.goOn();
  }

  async #writePart(reply: ChatMessageRecord, isOver: () => boolean): Promise<void> {
    // Parts are not removed from a reply, so their number gives a fresh id. A sub-task adds two
    // parts: after one with `part-2`, the next id is `part-4`.
    const id = `part-${reply.parts.length}`;
    const kind = this.#random.pick([
      "text",
      "text",
      "thinking",
      "tool-call",
      "preview",
      "sub-task",
      "request",
    ] as const);
    switch (kind) {
      case "text":
      case "thinking":
        return this.#writeText(reply, { kind, id, text: "" }, isOver);
      case "tool-call":
        this.#set(reply, { kind, id, toolName: "search", status: "running" });
        await this.#think();
        if (isOver()) return;
        this.#set(reply, { kind, id, toolName: "search", status: "complete", output: id });
        break;
      case "preview":
        this.#set(reply, { kind, previews: { [id]: { type: "text", data: id } } });
        break;
      case "sub-task":
        this.#set(reply, { kind: "sub-task-start", id });
        this.#set(reply, { kind: "complete", reason: "normal", agentId: id });
        break;
      case "request": {
        const requestId = `${reply.messageId}-${id}`;
        const part = { kind, id: requestId, name: "ask_user_questions", done: false };
        this.#set(reply, part);
        // The question is in place as soon as the promise is made; `answerQuestion` or `end`
        // resolves it, and no time limit applies.
        await new Promise<void>((goOn) => void (this.#turn!.question = { part, goOn }));
        if (isOver()) return;
      }
    }
    await this.#think();
  }

  async #writeText(
    { messageId, parts }: ChatMessageRecord,
    part: ChatPartOf<"text" | "thinking">,
    isOver: () => boolean,
  ): Promise<void> {
    const { kind, id: partId } = part;
    const index = parts.push(part) - 1;
    this.#publish("part", { messageId, part });
    for (let left = this.#random.between(3, 15); left > 0; left--) {
      await this.#think();
      if (isOver()) return;
      const delta = this.#random.pick(words);
      // A new object for each step, since the states kept in `#former` copy the array but share
      // its parts; changing a part in place would rewrite what was stored earlier.
      part = { ...part, text: part.text + delta };
      parts[index] = part;
      this.#publish("delta", { messageId, partId, kind, delta });
      // Now and then a sentence is never finished.
      if (this.#random.chance(0.01)) return;
    }
    parts[index] = { ...part, done: true };
    this.#publish("part", { messageId, part: parts[index] });
  }

  #set({ messageId, parts }: ChatMessageRecord, part: ChatPart): void {
    // Parts without an id, such as `complete` or `preview`, match nothing and are appended. A
    // finished tool call has the kind and id of the running one and takes its place.
    const isSame = (each: ChatPart) =>
      each.kind === part.kind && "id" in each && "id" in part && each.id === part.id;
    const index = parts.findIndex(isSame);
    if (index < 0) parts.push(part);
    else parts[index] = part;
    this.#publish("part", { messageId, part });
  }

  #publish(method: string, data: object): void {
    const { conversationId } = this.record;
    const seq = this.#nextSeq++;
    const meta = { seq, eventId: `event-${seq}`, emittedAt: Date.now() };
    const frame = JSON.stringify({ jsonrpc: "2.0", method, params: { conversationId, data, meta } });
    // Kept whether or not anyone is connected, and cut to the newest ones.
    this.#replayable = [...this.#replayable, { seq, frame }].slice(-this.#replayableCount);
    const { messageId } = data as { messageId?: string };
    const reply = this.messages.findLast((message) => message.messageId === messageId);
    // Copies the parts as they are now, so callers have to change them before they publish. Events
    // whose data has no `messageId`, such as `summary`, add no state.
    if (reply) this.#former.push({ at: Date.now(), reply, parts: [...reply.parts] });
    this.#notify(frame);
  }

  #record(messageId: string, role: "user" | "assistant", metadata: object): ChatMessageRecord {
    const { conversationId, createdAt, updatedAt } = this.record;
    // The text of a user's message is its own id, not the input that was sent; a reply starts
    // empty.
    const parts: ChatPart[] = role === "user" ? [{ kind: "text", text: messageId }] : [];
    return {
      messageId,
      conversationId,
      role,
      parts,
      metadata: { ...metadata },
      createdAt,
      updatedAt,
    };
  }

  #think(): Promise<void> {
    return sleep(this.#random.between(1, 60));
  }
}
