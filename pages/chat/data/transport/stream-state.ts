import type { ReplayedRange } from "./method-results";
import type { StreamedReply } from "./streamed-reply";

/** Why the stored conversation must be fetched anew. */
export interface Recovery {
  readonly reason:
    | "gap"
    | "truncated"
    | "resumeFailed"
    /** The conversation is shown as it was stored, and it isn't known yet where in the stream that is. */
    | "position"
    /** The reply under way was pieced together. It is fetched once more, but only when it has ended or makes a pause. */
    | "turnRunning"
    | "turnPaused"
    | "turnEnded";
  readonly fromSeq?: number;
  readonly toSeq?: number;
}

/** How far this client is with one conversation. */
export interface StreamState {
  /**
   * "cold": nobody here holds the conversation. "begun": it is made here, and the service may not have it yet. "loading":
   * its stored form is on its way. "shown": that stands there, and its events wait until it is known where they go on.
   * "live": its events are passed on.
   */
  readonly phase: "cold" | "begun" | "loading" | "shown" | "live";
  /** The last event that was taken in; -1 before the first. */
  readonly cursor: number;
  /** Whoever has just opened a conversation doesn't know which event comes next. */
  readonly isPlaced: boolean;
  /** The event that came first when that wasn't known: what is before it may be missing. 0 when nothing is. */
  readonly first: number;
  /** The newest event that is known of. What lies between the cursor and it is missing. */
  readonly newest: number;
  /** Events that can't be had any more are made up for by the stored form. */
  readonly owed?: Recovery;
  /** The newest reply. */
  readonly reply?: StreamedReply;
}

export const newStream: StreamState = {
  phase: "cold",
  cursor: -1,
  isPlaced: false,
  first: 0,
  newest: -1,
};

interface ArrivingEvent {
  /** Only events that can be replayed have a place in the stream. */
  readonly seq?: number;
  /** The reply that it tells of; null when it takes messages away. */
  readonly reply?: StreamedReply | null;
}

/**
 * The stream after one more event. Events are taken in one after the other: one that was there before is dropped, and so
 * is one that has overtaken others, since the service sends it again after them.
 */
export function receive(
  stream: StreamState,
  { seq, reply }: ArrivingEvent,
): { readonly stream: StreamState; readonly isTaken: boolean } {
  const { cursor, newest, phase, isPlaced, first } = stream;
  if (seq === undefined) return { stream: hear(stream, reply), isTaken: true };
  if (seq < first) {
    // The first event has overtaken it, so it was never taken in.
    const overtaken = owe({ ...stream, first: seq }, { reason: "gap", fromSeq: seq, toSeq: first - 1 });
    return { stream: overtaken, isTaken: false };
  }
  if (seq <= cursor) return { stream, isTaken: false };
  const next = { ...stream, newest: Math.max(newest, seq) };
  const isFirst = cursor < 0;
  if (seq > cursor + 1 && !isFirst && phase !== "cold") return { stream: next, isTaken: false };
  const taken = hear({ ...next, cursor: seq, isPlaced: true, first: isPlaced ? first : seq }, reply);
  // The service may begin to count anywhere. If events are missing before this one, the stored form has them.
  const mayLackSome = isFirst && isPlaced && seq > 0;
  return { stream: mayLackSome ? owe(taken, { reason: "gap", toSeq: seq - 1 }) : taken, isTaken: true };
}

function hear(stream: StreamState, reply: ArrivingEvent["reply"]): StreamState {
  const { reply: former, owed } = stream;
  const isSame = former?.id === reply?.id;
  if (reply === undefined || (isSame && former?.hasEnded)) return stream;
  const next = { ...stream, reply: reply ? { ...(isSame && former), ...reply } : undefined };
  return reply?.hasEnded && owed ? owe(next, { reason: "turnEnded" }) : next;
}

/** The service says that the reply to a message, or any reply, is over. If one is under way here, its end was lost. */
export function endTurn(stream: StreamState, userMessageId?: string): StreamState {
  const { reply, owed } = stream;
  const isOther = userMessageId !== undefined && (reply?.userMessageId ?? userMessageId) !== userMessageId;
  const isRunning = reply ? !reply.hasEnded : owed?.reason === "turnRunning";
  if (!isRunning || isOther) return stream;
  return owe({ ...stream, reply: reply && { ...reply, hasEnded: true } }, { reason: "turnEnded" });
}

/** The service has sent again what it can still send, and tells how far it is. */
export function resume(stream: StreamState, range: ReplayedRange): StreamState {
  const { cursor, isPlaced } = stream;
  const { fromSeq, toSeq, count, truncated, streamState, activeUserMessageId: userMessageId } = range;
  const isCut = truncated || (isPlaced && toSeq > cursor && (count === 0 || fromSeq > cursor + 1));
  const reached = isCut || count === 0 ? Math.max(cursor, toSeq) : cursor;
  const newest = Math.max(stream.newest, toSeq);
  const first = count > 0 && fromSeq <= stream.first ? 0 : stream.first;
  let next: StreamState = { ...stream, cursor: reached, isPlaced: true, first, newest };
  if (isCut) next = owe(next, { reason: "truncated", fromSeq, toSeq });
  if (streamState === "completed") return endTurn(next);
  if (streamState === "active") {
    const { reply } = next;
    const isRunning = reply?.hasEnded === false;
    if (isRunning && (reply.userMessageId ?? userMessageId) === userMessageId) return next;
    // While another message is answered, nothing more comes of the reply that was under way.
    return { ...(isRunning ? endTurn(next) : next), reply: { userMessageId, hasEnded: false } };
  }
  // Where nothing is known of the turn, its end may never be told.
  const isUnknown = !streamState && next.owed?.reason === "turnRunning";
  return isUnknown ? owe(next, { reason: "turnEnded" }) : next;
}

/** The service can't send again what is missing. */
export function giveUp(stream: StreamState, reason: Recovery["reason"]): StreamState {
  const { cursor, newest } = stream;
  return owe({ ...stream, cursor: newest }, { reason, fromSeq: cursor + 1, toSeq: newest });
}

/** Notes that the stored form must be fetched. Of a cold conversation nothing is missing: its first load brings all. */
export function owe(stream: StreamState, recovery: Recovery): StreamState {
  if (stream.phase === "cold") return stream;
  const { owed } = stream;
  // What lacks events isn't whole because it is known where it stands.
  const reason = recovery.reason === "position" && isBehind(stream) ? owed!.reason : recovery.reason;
  const fromSeq = Math.min(owed?.fromSeq ?? Infinity, recovery.fromSeq ?? Infinity);
  const toSeq = Math.max(owed?.toSeq ?? -1, recovery.toSeq ?? -1);
  return {
    ...stream,
    owed: {
      reason,
      ...(fromSeq < Infinity && { fromSeq }),
      ...(toSeq >= 0 && { toSeq }),
    },
  };
}

/** Tells whether events are missing that the service may still have. */
export function lacksEvents({ phase, cursor, newest }: StreamState): boolean {
  return phase !== "cold" && newest > cursor;
}

/** Tells whether the stored form must be fetched now. */
export function isBehind({ phase, owed }: StreamState): boolean {
  return phase !== "loading" && phase !== "begun" && owed !== undefined && owed.reason !== "turnRunning";
}
