import { isRecent } from "#/base/is-recent";
import { PacedTask } from "#/base/paced-task";
import { singleFlight } from "#/base/single-flight";
import type { Clock } from "#/pages/client/clock";
import type { ConversationDetail } from "#/pages/client/records/conversation";
import type { ConversationEvent, TurnNews } from "./chat-backend";
import type { ReplayedRange } from "./method-results";
import type { StreamedEvent } from "./stream-events";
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
  type StreamState,
} from "./stream-state";
import { isTurnRunning, newsOf, replyOf } from "./streamed-reply";

export interface StreamSurroundings {
  /** The stored conversation, or nothing when there is none. */
  readonly fetch: (conversationId: string) => Promise<ConversationDetail | undefined>;
  /**
   * Has the service send what is missing of conversations, and tell how far they are. Ends when all that it has sent until
   * then has arrived.
   */
  readonly catchUp: (...conversationIds: string[]) => Promise<void>;
  /** The events that an earlier page received, as far as they are left. */
  readonly readLog: (conversationId: string) => readonly StreamedEvent[];
  readonly emit: (event: ConversationEvent) => void;
  /** Grows with every connection. */
  readonly connectionCount: () => number;
  readonly clock: Clock;
}

interface StoredForm {
  readonly detail: ConversationDetail;
  /** What has arrived since it was asked for. */
  readonly since: StreamedEvent[];
  /** The connection that there was when it was asked for. */
  readonly connection: number;
  /** Whether it was known then which event comes next. */
  readonly wasPlaced: boolean;
}

class NotStoredError extends Error {}

const shortestPatienceMs = 10_000;
const longestPatienceMs = { answering: 40_000, idle: 600_000 };

/** Keeps one conversation whole: passes its events on in order, and gets what is missing. */
export class ConversationStream {
  readonly #id: string;
  readonly #surroundings: StreamSurroundings;
  /** Asks for missing events. */
  readonly #catchUp: PacedTask;
  /** Fetches the stored form, to make up for those that can't be had. */
  readonly #repair: PacedTask;
  readonly #recordings = new Set<StreamedEvent[]>();
  #state: StreamState = newStream;
  /** What is shown already, but not yet joined to the stream. */
  #shown: StoredForm | undefined;
  #isRepairing = false;
  /** What the service has said of the turns. It is told as soon as their messages are whole. */
  #news: TurnNews | undefined;
  #heardAt: number;
  /** How long the conversation may be silent before the service is asked whether something was lost. */
  #patienceMs = shortestPatienceMs;
  /** The reply under way was fetched once more since something last came. */
  #isPauseUsed = false;

  constructor(conversationId: string, surroundings: StreamSurroundings) {
    const { clock, catchUp } = surroundings;
    this.#id = conversationId;
    this.#surroundings = surroundings;
    this.#heardAt = clock.now();
    this.#catchUp = new PacedTask(() => catchUp(conversationId), { pauseMs: 250, maxPauseMs: 2000, clock });
    this.#repair = new PacedTask(() => this.#join(), { pauseMs: 1000, maxPauseMs: 30_000, clock });
  }

  get state(): StreamState {
    return this.#state;
  }

  get isAnswering(): boolean {
    return this.#state.reply?.hasEnded === false;
  }

  /** Goes on where an earlier page stopped. */
  restore(lastSeq: number): void {
    this.#state = { ...newStream, cursor: lastSeq, isPlaced: true, newest: lastSeq };
  }

  /** A conversation that is made here has no past to load. Until the service has it there is nothing to fetch either. */
  async begin<Created>(creation: Promise<Created>): Promise<Created> {
    this.#state = { ...this.#state, phase: "begun", isPlaced: true };
    const created = await creation;
    if (this.#state.phase === "begun") this.#change({ ...this.#state, phase: "live" });
    return created;
  }

  /**
   * Takes an event in, unless it was there before or others are missing before it. For one that can't be read, the stored
   * form makes up.
   */
  receive(event: StreamedEvent | undefined, seq: number | undefined): boolean {
    const { isAnswering: wasAnswering } = this;
    const former = this.#state;
    const { stream, isTaken } = receive(former, { seq, reply: event && replyOf(event) });
    this.#state = isTaken && !event ? owe(stream, { reason: "gap", fromSeq: seq, toSeq: seq }) : stream;
    // Nobody here sees by the messages that the reply has begun or ended.
    if (stream.phase === "cold" && this.isAnswering !== wasAnswering) this.#news = newsOf(stream.reply);
    this.#heardAt = this.#surroundings.clock.now();
    this.#patienceMs = shortestPatienceMs;
    this.#isPauseUsed = false;
    if (!lacksEvents(former) && lacksEvents(stream)) {
      console.debug(
        `[SeqTracker] Seq gap detected: conversation=${this.#id}, expected=${former.cursor + 1}, got=${seq}`,
      );
    }
    if (!isTaken || !event) this.#mend();
    return isTaken;
  }

  /** Hands a new event on, to whoever waits for it. */
  pass(event: StreamedEvent): void {
    for (const recording of this.#recordings) recording.push(event);
    if (this.#isPassing) this.#surroundings.emit(event);
    this.#mend();
  }

  /** The service has told how far it is, and has sent what it can still send of that. */
  resume(range: ReplayedRange): void {
    this.#news = range;
    this.#change(resume(this.#state, range));
  }

  /** The service can't say how far it is. Whatever may be missing comes with the stored form. */
  giveUp(reason: Recovery["reason"]): void {
    this.#change(giveUp(this.#state, reason));
  }

  /** The service has nothing more to say of the reply to a message. */
  endTurn(userMessageId: string): void {
    this.#change(endTurn(this.#state, userMessageId));
  }

  /** There is a new connection, so what has failed before may work now. */
  reconnect(): void {
    this.#catchUp.hurry();
    this.#repair.hurry();
    this.#mend();
  }

  /**
   * Whether the conversation has been silent for so long that its last event may have been lost: for that share of its
   * patience.
   */
  isSilent(share = 1): boolean {
    const isFollowed = this.#state.phase !== "cold" || this.isAnswering;
    return isFollowed && !isRecent(this.#heardAt, this.#patienceMs * share, this.#surroundings.clock.now());
  }

  /** The service is asked whether something was lost, and not so soon again. */
  noteCheck(): void {
    this.#heardAt = this.#surroundings.clock.now();
    const longest = longestPatienceMs[this.isAnswering ? "answering" : "idle"];
    this.#patienceMs = Math.min(this.#patienceMs * 2, longest);
    if (this.#state.owed?.reason === "turnRunning" && !this.#isPauseUsed) {
      this.#isPauseUsed = true;
      this.#change(owe(this.#state, { reason: "turnPaused" }));
    }
  }

  /** Fetches the conversation for the first time. Answers false when there is none. */
  readonly load = singleFlight(async (): Promise<boolean> => {
    if (this.#state.phase === "cold") this.#state = { ...this.#state, phase: "loading" };
    try {
      const form = await this.#fetch();
      if (this.#isPassing) {
        this.#state = { ...this.#state, phase: "live" };
        this.#recordings.delete(form.since);
        this.#emitSnapshot(form.detail, form.since, []);
      } else {
        // Shown at once, and once more if the stream then turns out to know better.
        if (this.#shown) this.#recordings.delete(this.#shown.since);
        this.#state = { ...this.#state, phase: "shown" };
        this.#shown = form;
        this.#emitSnapshot(form.detail, [], this.#surroundings.readLog(this.#id));
      }
      this.#change(owe(this.#state, { reason: "position" }));
      return true;
    } catch (error) {
      // It may have come on another way meanwhile.
      if (this.#state.phase === "loading") this.#state = { ...this.#state, phase: "cold", owed: undefined };
      if (error instanceof NotStoredError) return false;
      throw error;
    }
  });

  get #isPassing(): boolean {
    const { phase } = this.#state;
    return phase === "live" || phase === "begun";
  }

  #change(state: StreamState): void {
    this.#state = state;
    this.#mend();
  }

  /** Gets what is missing. When nothing is, the turns can be told of. */
  #mend(): void {
    const isLacking = lacksEvents(this.#state);
    if (isLacking) this.#catchUp.call();
    if (isBehind(this.#state)) this.#repair.call();
    const isWhole = !isLacking && !this.#isRepairing && !isBehind(this.#state);
    if (!this.#news || !isWhole || this.#state.phase === "loading") return;
    const news = this.#news;
    this.#news = undefined;
    this.#surroundings.emit({ kind: "turn", conversationId: this.#id, news });
  }

  /** Fetches the stored form, and joins it to the stream. What fails stays owed. */
  async #join(): Promise<void> {
    const { owed } = this.#state;
    if (!owed || !isBehind(this.#state)) return;
    const { catchUp, connectionCount } = this.#surroundings;
    this.#state = { ...this.#state, owed: undefined };
    this.#isRepairing = true;
    const shown = this.#shown;
    this.#shown = undefined;
    let form = owed.reason === "position" ? shown : undefined;
    if (shown && !form) this.#recordings.delete(shown.since);
    try {
      // What was stored before the service sends its events here may lack some.
      await catchUp(this.#id);
      if (form?.connection !== connectionCount() || this.#lacksStart(form)) {
        if (form) this.#recordings.delete(form.since);
        form = await this.#fetch();
        await catchUp(this.#id);
      }
      // What went missing meanwhile may be missing in what was fetched, too.
      const isWhole =
        !isBehind(this.#state) &&
        !lacksEvents(this.#state) &&
        !this.#lacksStart(form) &&
        form.connection === connectionCount();
      if (isWhole) this.#take(form, form === shown);
      else this.#state = owe(this.#state, { ...owed, reason: "gap" });
    } catch (error) {
      console.warn("[backfillConversationFromSnapshot] Failed", { conversationId: this.#id, ...owed, error });
      this.#state =
        error instanceof NotStoredError
          ? { ...this.#state, phase: "cold", owed: undefined }
          : owe(this.#state, owed);
    } finally {
      if (form) this.#recordings.delete(form.since);
      this.#isRepairing = false;
    }
    this.#mend();
  }

  /** Events may have got lost after the form was stored and before the first one came. */
  #lacksStart({ wasPlaced }: StoredForm): boolean {
    return !wasPlaced && this.#state.first > 0;
  }

  /** From here on the events go on where the stored form and what came since then end. */
  #take({ detail, since }: StoredForm, isShown: boolean): void {
    const { phase, reply } = this.#state;
    // Where the service didn't tell its place, whatever may be missing before the next event is fetched again.
    this.#state = { ...this.#state, phase: "live", isPlaced: true, first: 0 };
    if (isTurnRunning(detail, reply)) {
      const hasEndedSince = since.some((event) => replyOf(event)?.hasEnded);
      this.#state = owe(this.#state, { reason: hasEndedSince ? "turnEnded" : "turnRunning" });
    }
    if (!isShown || since.length > 0) this.#emitSnapshot(detail, since, phase === "live" ? [] : since);
  }

  async #fetch(): Promise<StoredForm> {
    const since: StreamedEvent[] = [];
    const connection = this.#surroundings.connectionCount();
    const wasPlaced = this.#state.isPlaced;
    this.#recordings.add(since);
    try {
      const detail = await this.#surroundings.fetch(this.#id);
      if (detail) return { detail, since, connection, wasPlaced };
      throw new NotStoredError(`There is no conversation ${this.#id}`);
    } catch (error) {
      this.#recordings.delete(since);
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
    const runningReplyId = this.isAnswering ? this.#state.reply?.id : undefined;
    const snapshot = { detail, unheard, since, runningReplyId };
    this.#surroundings.emit({ kind: "snapshot", conversationId: this.#id, snapshot });
  }
}
