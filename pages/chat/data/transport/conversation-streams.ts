import { PacedTask } from "#/base/paced-task";
import { singleFlight } from "#/base/single-flight";
import type { ConversationDetail } from "#/contracts/chat-data/conversation";
import type { ReplayedRange, StreamCursor } from "#/contracts/chat-socket";
import type { ConversationEvent, StreamedEvent, TurnNews } from "./chat-backend";
import { isFinished } from "./plain-message";
import type { Clock } from "#/pages/client/clock";
import {
  endTurn,
  giveUp,
  isBehind,
  lacksEvents,
  newStream,
  owe,
  receive,
  type Recovery,
  resume,
  type StreamedReply,
  type StreamState,
} from "./stream-state";

interface StreamsOptions {
  /** The stored conversation, or nothing when there is none. */
  readonly fetch: (conversationId: string) => Promise<ConversationDetail | undefined>;
  /**
   * Has the service send what is missing of a conversation, and tell how far it is. Ends when all that it has sent until
   * then has arrived.
   */
  readonly catchUp: (conversationId: string) => Promise<void>;
  /** The events that an earlier page received, as far as they are left. */
  readonly readLog: (conversationId: string) => readonly StreamedEvent[];
  readonly emit: (event: ConversationEvent) => void;
  readonly clock: Clock;
}

interface StoredForm {
  readonly detail: ConversationDetail;
  /** What has arrived since it was asked for. */
  readonly since: StreamedEvent[];
  /** The connection that there was when it was asked for. */
  readonly connection: number;
}

class NotStoredError extends Error {}

interface Held {
  stream: StreamState;
  readonly recordings: Set<StreamedEvent[]>;
  /** What is shown already, but not yet joined to the stream. */
  shown?: StoredForm;
  /** How often the stored form has lacked the end of the reply. */
  lateCount: number;
  /** What the service has said of the turns. It is told as soon as their messages are whole. */
  news?: TurnNews;
  heardAt: number;
  /** How long the conversation may be silent before the service is asked whether something was lost. */
  patienceMs: number;
  /** Asks for missing events. */
  readonly catchUp: PacedTask;
  /** Fetches the stored form, to make up for those that can't be had. */
  readonly repair: PacedTask;
  isRepairing: boolean;
}

const mostLate = 4;
const shortestPatienceMs = 10_000;
const longestPatienceMs = { answering: 40_000, idle: 600_000 };

/** Keeps the conversations whole: passes their events on in order, and gets what is missing. */
export class ConversationStreams {
  readonly #options: StreamsOptions;
  readonly #all = new Map<string, Held>();
  #connection = 0;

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
    return [...this.#all.values()].some(isAnswering);
  }

  get(conversationId: string): StreamState {
    return this.#of(conversationId).stream;
  }

  /** Goes on where an earlier page stopped. */
  restore(cursors: readonly StreamCursor[]): void {
    for (const { conversationId, lastSeq } of cursors) {
      this.#of(conversationId).stream = { ...newStream, cursor: lastSeq, isPlaced: true, newest: lastSeq };
    }
  }

  /** A conversation that is made here has no past to load. */
  begin(conversationId: string): void {
    const held = this.#of(conversationId);
    held.stream = { ...held.stream, phase: "live", isPlaced: true };
  }

  /** Takes an event in, unless it was there before or others are missing before it. */
  receive(event: StreamedEvent, seq: number | undefined): boolean {
    const { conversationId } = event;
    const held = this.#of(conversationId);
    const { cursor } = held.stream;
    const hadAll = !lacksEvents(held.stream);
    const wasAnswering = isAnswering(held);
    const { stream, isTaken } = receive(held.stream, { seq, reply: replyOf(event) });
    held.stream = stream;
    // Nobody here sees by the messages that the reply has begun or ended.
    if (stream.phase === "cold" && isAnswering(held) !== wasAnswering) held.news = newsOf(stream);
    held.heardAt = this.#options.clock.now();
    held.patienceMs = shortestPatienceMs;
    if (hadAll && lacksEvents(stream)) {
      console.debug(
        `[SeqTracker] Seq gap detected: conversation=${conversationId}, expected=${cursor + 1}, got=${seq}`,
      );
    }
    if (!isTaken) this.#mend(held);
    return isTaken;
  }

  /** Hands a new event on, to whoever waits for it. */
  pass(event: StreamedEvent): void {
    const { conversationId } = event;
    const held = this.#of(conversationId);
    for (const recording of held.recordings) recording.push(event);
    if (held.stream.phase === "live") this.#options.emit(event);
    this.#mend(held);
    this.#tellNews(conversationId, held);
  }

  /** The service has told how far it is, and has sent what it can still send of that. */
  resume(range: ReplayedRange): void {
    const held = this.#of(range.conversationId);
    held.stream = resume(held.stream, range);
    held.news = range;
    this.#mend(held);
    this.#tellNews(range.conversationId, held);
  }

  /** The service can't say how far it is. Whatever may be missing comes with the stored form. */
  giveUp(conversationId: string, reason: Recovery["reason"]): void {
    const held = this.#of(conversationId);
    held.stream = giveUp(held.stream, reason);
    this.#mend(held);
  }

  /** The service has nothing more to say of the reply to a message. */
  endTurn(conversationId: string, userMessageId: string): void {
    const held = this.#of(conversationId);
    held.stream = endTurn(held.stream, userMessageId);
    this.#mend(held);
  }

  /** There is a new connection, and the service has been asked over it how far it is. */
  reconnect(): void {
    this.#connection++;
    for (const held of this.#all.values()) {
      held.catchUp.hurry();
      held.repair.hurry();
      this.#mend(held);
    }
  }

  /** Makes sure of those conversations that have been silent for long: their last event may have been lost. */
  checkSilent(): void {
    const now = this.#options.clock.now();
    for (const held of this.#all.values()) {
      const isFollowed = held.stream.phase !== "cold" || isAnswering(held);
      if (!isFollowed || now - held.heardAt < held.patienceMs) continue;
      if (held.stream.owed?.reason === "turnRunning" && held.patienceMs === shortestPatienceMs) {
        held.stream = owe(held.stream, { reason: "turnPaused" });
      }
      const longest = longestPatienceMs[isAnswering(held) ? "answering" : "idle"];
      held.heardAt = now;
      held.patienceMs = Math.min(held.patienceMs * 2, longest);
      held.catchUp.call();
      this.#mend(held);
    }
  }

  /** Fetches a conversation for the first time. Answers false when there is none. */
  readonly load = singleFlight(async (conversationId: string): Promise<boolean> => {
    const held = this.#of(conversationId);
    if (held.stream.phase === "cold") held.stream = { ...held.stream, phase: "loading" };
    try {
      const form = await this.#fetch(conversationId, held);
      if (held.stream.phase === "live") {
        held.recordings.delete(form.since);
        this.#emitSnapshot(form.detail, form.since, []);
      } else {
        // Shown at once, and once more if the stream then turns out to know better.
        if (held.shown) held.recordings.delete(held.shown.since);
        held.stream = { ...held.stream, phase: "shown" };
        held.shown = form;
        this.#emitSnapshot(form.detail, [], this.#options.readLog(conversationId));
      }
      if (!isBehind(held.stream)) held.stream = owe(held.stream, { reason: "position" });
      this.#mend(held);
      return true;
    } catch (error) {
      // It may have come on another way meanwhile.
      if (held.stream.phase === "loading") held.stream = { ...held.stream, phase: "cold", owed: undefined };
      if (error instanceof NotStoredError) return false;
      throw error;
    }
  });

  #mend(held: Held): void {
    if (lacksEvents(held.stream)) held.catchUp.call();
    if (isBehind(held.stream)) held.repair.call();
  }

  /** Fetches the stored form, and joins it to the stream. What fails stays owed. */
  async #repair(conversationId: string, held: Held): Promise<void> {
    const { owed } = held.stream;
    if (!owed || !isBehind(held.stream)) return;
    held.stream = { ...held.stream, owed: undefined };
    held.isRepairing = true;
    const { shown } = held;
    held.shown = undefined;
    let form = owed.reason === "position" ? shown : undefined;
    if (shown && !form) held.recordings.delete(shown.since);
    try {
      // What was stored before the service sends its events here may lack some.
      await this.#options.catchUp(conversationId);
      if (form?.connection !== this.#connection) {
        if (form) held.recordings.delete(form.since);
        form = await this.#fetch(conversationId, held);
        await this.#options.catchUp(conversationId);
      }
      const isLate = lacksEnd(form.detail, held.stream) && ++held.lateCount < mostLate;
      // What went missing meanwhile may be missing in what was fetched, too.
      const isWhole =
        !isBehind(held.stream) && !lacksEvents(held.stream) && form.connection === this.#connection;
      if (isLate || !isWhole) {
        held.stream = owe(held.stream, { ...owed, reason: isLate ? "turnEnded" : "gap" });
      } else {
        held.lateCount = 0;
        this.#take(held, form, form === shown);
      }
    } catch (error) {
      console.warn("[backfillConversationFromSnapshot] Failed", { conversationId, ...owed, error });
      held.stream =
        error instanceof NotStoredError
          ? { ...held.stream, phase: "cold", owed: undefined }
          : owe(held.stream, owed);
    } finally {
      if (form) held.recordings.delete(form.since);
      held.isRepairing = false;
    }
    this.#mend(held);
    this.#tellNews(conversationId, held);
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
    const connection = this.#connection;
    held.recordings.add(since);
    try {
      const detail = await this.#options.fetch(conversationId);
      if (detail) return { detail, since, connection };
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

  #tellNews(conversationId: string, held: Held): void {
    const { news, stream, isRepairing } = held;
    if (!news || stream.phase === "loading" || isRepairing || isBehind(stream) || lacksEvents(stream)) return;
    held.news = undefined;
    this.#options.emit({ kind: "turn", conversationId, news });
  }

  #of(conversationId: string): Held {
    let held = this.#all.get(conversationId);
    if (!held) {
      const { clock } = this.#options;
      const own: Held = {
        stream: newStream,
        recordings: new Set(),
        lateCount: 0,
        isRepairing: false,
        heardAt: clock.now(),
        patienceMs: shortestPatienceMs,
        catchUp: new PacedTask(() => this.#options.catchUp(conversationId), {
          pauseMs: 250,
          maxPauseMs: 2000,
          clock,
        }),
        repair: new PacedTask(() => this.#repair(conversationId, own), {
          pauseMs: 1000,
          maxPauseMs: 30_000,
          clock,
        }),
      };
      this.#all.set(conversationId, (held = own));
    }
    return held;
  }
}

function isAnswering({ stream: { reply } }: Held): boolean {
  return reply?.hasEnded === false;
}

function newsOf({ reply }: StreamState): TurnNews {
  const { userMessageId } = reply ?? {};
  return reply?.hasEnded === false
    ? { streamState: "active", activeUserMessageId: userMessageId }
    : { streamState: "completed", lastCompletedUserMessageId: userMessageId };
}

/** The reply that an event tells of. */
function replyOf(event: StreamedEvent): StreamedReply | undefined | null {
  switch (event.kind) {
    case "message": {
      const { data } = event;
      if (data.role === "user") return undefined;
      const { id, userMessageId, parts = [] } = data;
      return { id, userMessageId, hasEnded: isFinished(parts) };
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
  return !isSettled || (reply?.hasEnded === false && last?.messageId !== reply.id);
}

/** A reply is stored now and then while it is written, so what is stored may be older than what was sent. */
function lacksEnd({ messages }: ConversationDetail, { reply }: StreamState): boolean {
  const stored = reply?.hasEnded && messages.find(({ messageId }) => messageId === reply.id);
  return !!stored && !isFinished(stored.parts);
}
