import { retry } from "#/base/retry";
import { singleFlight } from "#/base/single-flight";
import type { ConversationDetail } from "#/contracts/chat-data/conversation";
import type { ReplayedRange, StreamCursor } from "#/contracts/chat-socket";
import type { ConversationEvent, StreamedEvent } from "./chat-backend";
import { isFinished } from "./plain-message";
import {
  endTurn,
  isBehind,
  newStream,
  owe,
  receive,
  type Recovery,
  resume,
  type StreamState,
} from "./stream-state";

interface StreamsOptions {
  /** The stored conversation, or nothing when there is none. */
  readonly fetch: (conversationId: string) => Promise<ConversationDetail | undefined>;
  /** Ends when all that the service has sent of a conversation until now has arrived. */
  readonly catchUp: (conversationId: string) => Promise<void>;
  /** The events that an earlier page received, as far as they are left. */
  readonly readLog: (conversationId: string) => readonly StreamedEvent[];
  readonly emit: (event: ConversationEvent) => void;
  readonly sleep: (ms: number) => Promise<void>;
}

interface StoredForm {
  readonly detail: ConversationDetail;
  /** What has arrived since it was asked for. */
  readonly since: StreamedEvent[];
}

class NotStoredError extends Error {}

interface Held {
  stream: StreamState;
  readonly recordings: Set<StreamedEvent[]>;
  /** What is shown already, but not yet joined to the stream. */
  shown?: StoredForm;
  isRecovering: boolean;
}

const recoveryTries = 4;

/** Keeps the conversations whole: passes their events on, and fetches what the events leave out. */
export class ConversationStreams {
  readonly #options: StreamsOptions;
  readonly #all = new Map<string, Held>();

  constructor(options: StreamsOptions) {
    this.#options = options;
  }

  /** How far each conversation was received. */
  get cursors(): StreamCursor[] {
    return this.followed.filter(({ lastSeq }) => lastSeq >= 0);
  }

  /** The same with the conversations that are held here, but have had no event yet. */
  get followed(): StreamCursor[] {
    return [...this.#all]
      .filter(([, { stream }]) => stream.phase !== "cold" || stream.cursor >= 0)
      .map(([conversationId, { stream }]) => ({ conversationId, lastSeq: stream.cursor }));
  }

  get hasReplyUnderWay(): boolean {
    return [...this.#all.values()].some(({ stream }) => stream.reply && !stream.reply.hasEnded);
  }

  get(conversationId: string): StreamState {
    return this.#of(conversationId).stream;
  }

  /** Goes on where an earlier page stopped. */
  restore(cursors: readonly StreamCursor[]): void {
    for (const { conversationId, lastSeq } of cursors) {
      this.#of(conversationId).stream = { ...newStream, cursor: lastSeq };
    }
  }

  /** A conversation that is made here has no past to load. */
  begin(conversationId: string): void {
    const held = this.#of(conversationId);
    held.stream = { ...held.stream, phase: "live" };
  }

  /** Takes an event in, and tells whether it is new. */
  receive(event: StreamedEvent, seq: number | undefined): boolean {
    const held = this.#of(event.conversationId);
    const expected = held.stream.cursor + 1;
    const stream = receive(held.stream, { seq, reply: replyOf(event) });
    if (!stream) return false;
    if (expected > 0 && (seq ?? -1) > expected) {
      console.debug(
        `[SeqTracker] Seq gap detected: conversation=${event.conversationId}, expected=${expected}, got=${seq}`,
      );
    }
    held.stream = stream;
    return true;
  }

  /** Hands a new event on, to whoever waits for it. */
  pass(event: StreamedEvent): void {
    const held = this.#of(event.conversationId);
    this.recover(event.conversationId);
    for (const recording of held.recordings) recording.push(event);
    if (held.stream.phase === "live") this.#options.emit(event);
  }

  /** The service has told how far it is, and has sent what it can still send of that. */
  resume(range: ReplayedRange): void {
    const held = this.#of(range.conversationId);
    held.stream = resume(held.stream, range);
    this.recover(range.conversationId);
  }

  /** The service has nothing more to say of a conversation's last turn. */
  endTurn(conversationId: string): void {
    const held = this.#of(conversationId);
    held.stream = endTurn(held.stream);
    this.recover(conversationId);
  }

  /** Notes that something is missing. It is fetched with the next `recover`. */
  owe(conversationId: string, recovery: Recovery): void {
    const held = this.#of(conversationId);
    held.stream = owe(held.stream, recovery);
  }

  /** Fetches a conversation for the first time. Answers false when there is none. */
  readonly load = singleFlight(async (conversationId: string): Promise<boolean> => {
    const held = this.#of(conversationId);
    held.stream = { ...held.stream, phase: "snapshot", owed: undefined };
    try {
      const form = await this.#fetch(conversationId, held);
      // Shown at once, and once more if the stream then turns out to know better.
      this.#emitSnapshot(form.detail, [], this.#options.readLog(conversationId));
      if (held.shown) held.recordings.delete(held.shown.since);
      held.shown = form;
      this.owe(conversationId, { reason: "position" });
      this.recover(conversationId);
      return true;
    } catch (error) {
      held.stream = { ...held.stream, phase: "cold", owed: undefined };
      if (error instanceof NotStoredError) return false;
      throw error;
    }
  });

  /** Fetches what is missing of one conversation, or of all. What can't be fetched stays owed. */
  recover(conversationId?: string): void {
    const ids = conversationId === undefined ? this.#all.keys() : [conversationId];
    for (const id of ids) {
      const held = this.#of(id);
      if (!held.isRecovering && isBehind(held.stream)) void this.#recover(id, held);
    }
  }

  async #recover(conversationId: string, held: Held): Promise<void> {
    held.isRecovering = true;
    const warn = (error: unknown, attempt: number) =>
      console.warn("[backfillConversationFromSnapshot] Failed", {
        conversationId,
        ...held.stream.owed,
        attempt,
        maxAttempts: recoveryTries,
        error,
      });
    try {
      // What goes missing meanwhile may be missing in what was fetched too.
      while (isBehind(held.stream)) {
        await retry((attempt) => this.#reload(conversationId, held, attempt), {
          tries: recoveryTries,
          pauseMs: 1000,
          growth: 1.5,
          maxPauseMs: 5000,
          sleep: this.#options.sleep,
          onRetry: warn,
        });
      }
    } catch (error) {
      warn(error, recoveryTries);
    } finally {
      held.isRecovering = false;
    }
  }

  async #reload(conversationId: string, held: Held, attempt: number): Promise<void> {
    const { owed } = held.stream;
    if (!owed) return;
    held.stream = { ...held.stream, owed: undefined };
    const shown = takeShown(held, owed);
    let form = shown;
    try {
      form ??= await this.#fetch(conversationId, held);
      await this.#options.catchUp(conversationId);
      const isLate = lacksEnd(form.detail, held.stream);
      if (isLate && attempt < recoveryTries) throw new Error("The end of the reply is not stored yet");
      // What went missing meanwhile may be missing in what was fetched, too.
      if (isBehind(held.stream)) held.stream = owe(held.stream, owed);
      else this.#take(held, form, form === shown);
      if (isLate) throw new Error("The end of the reply was not stored");
    } catch (error) {
      held.stream = owe(held.stream, owed);
      if (!(error instanceof NotStoredError)) throw error;
      console.warn("[backfillConversationFromSnapshot] Snapshot not found", { conversationId, ...owed });
      held.stream = { ...held.stream, phase: "cold", owed: undefined };
    } finally {
      if (form) held.recordings.delete(form.since);
    }
  }

  /** From here on the events go on where the stored form and what came since then end. */
  #take(held: Held, { detail, since }: StoredForm, isShown: boolean): void {
    const { phase } = held.stream;
    held.stream = { ...held.stream, phase: "live" };
    if (isTurnRunning(detail, held.stream)) {
      const hasEndedSince = since.some((event) => replyOf(event)?.hasEnded);
      held.stream = owe(held.stream, { reason: hasEndedSince ? "turnEnded" : "turnRunning" });
    }
    if (!isShown || since.length > 0) this.#emitSnapshot(detail, since, phase === "live" ? [] : since);
  }

  async #fetch(conversationId: string, held: Held): Promise<StoredForm> {
    const since: StreamedEvent[] = [];
    held.recordings.add(since);
    try {
      const detail = await this.#options.fetch(conversationId);
      if (detail) return { detail, since };
      throw new NotStoredError(`There is no conversation ${conversationId}`);
    } catch (error) {
      held.recordings.delete(since);
      throw error;
    }
  }

  #emitSnapshot(
    { conversation, messages }: ConversationDetail,
    since: readonly StreamedEvent[],
    unheard: readonly StreamedEvent[],
  ): void {
    const news = since.findLast((event) => event.kind === "summary" || event.kind === "historyUpdated");
    const historyRecord = news?.data.history ?? conversation.historyRecord;
    const detail = { conversation: { ...conversation, historyRecord }, messages };
    const { conversationId } = conversation;
    const { reply } = this.#of(conversationId).stream;
    const runningReplyId = reply?.hasEnded ? undefined : reply?.id;
    const snapshot = { detail, unheard, since, runningReplyId };
    this.#options.emit({ kind: "snapshot", conversationId, snapshot });
  }

  #of(conversationId: string): Held {
    let held = this.#all.get(conversationId);
    if (!held) {
      held = { stream: newStream, recordings: new Set(), isRecovering: false };
      this.#all.set(conversationId, held);
    }
    return held;
  }
}

/** The stored form that is shown already, unless something went missing after it was asked for. */
function takeShown(held: Held, { fromSeq }: Recovery): StoredForm | undefined {
  const { shown } = held;
  held.shown = undefined;
  if (!shown || fromSeq === undefined) return shown;
  held.recordings.delete(shown.since);
  return undefined;
}

/** The reply that an event tells of. */
function replyOf(event: StreamedEvent): StreamState["reply"] | null {
  switch (event.kind) {
    case "message": {
      const { id, role, parts = [] } = event.data;
      return role === "assistant" ? { id, hasEnded: isFinished(parts) } : undefined;
    }
    case "part":
      return { id: event.data.messageId, hasEnded: isFinished([event.data.part]) };
    case "delta":
      return { id: event.data.messageId, hasEnded: false };
    case "clearMessages":
      return null;
    case "summary":
    case "historyUpdated":
      return undefined;
  }
}

/** Neither the stored form nor the stream tells the end of the last reply. */
function isTurnRunning({ messages }: ConversationDetail, { reply }: StreamState): boolean {
  const last = messages.at(-1);
  const isSettled = !last || (last.role === "assistant" && isFinished(last.parts));
  return !isSettled || (!!reply && !reply.hasEnded && last?.messageId !== reply.id);
}

/** A reply is stored now and then while it is written, so what is stored may be older than what was sent. */
function lacksEnd({ messages }: ConversationDetail, { reply }: StreamState): boolean {
  const stored = reply?.hasEnded && messages.find(({ messageId }) => messageId === reply.id);
  return !!stored && !isFinished(stored.parts);
}
