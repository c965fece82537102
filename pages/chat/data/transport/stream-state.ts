import type { ReplayedRange } from "#/contracts/chat-socket";

/** What must be fetched anew of a conversation, and why. */
export interface Recovery {
  readonly reason:
    | "gap"
    | "truncated"
    | "resumeFailed"
    /** The conversation is shown as it was stored, and it isn't known yet where in the stream that is. */
    | "position"
    /** The reply under way was pieced together. It is fetched once more, but only when it has ended. */
    | "turnRunning"
    | "turnEnded";
  readonly fromSeq?: number;
  readonly toSeq?: number;
}

/** How far this client is with one conversation. */
export interface StreamState {
  /**
   * "cold": nobody here holds the conversation. "snapshot": it is shown as it was stored, and its events wait until it is
   * known where they go on. "live": its events are passed on.
   */
  readonly phase: "cold" | "snapshot" | "live";
  /** The last event that was received; -1 before the first. */
  readonly cursor: number;
  /** What is missing, in its widest range. */
  readonly owed?: Recovery;
  /** The newest reply that the service told of. */
  readonly reply?: { readonly id: string; readonly hasEnded: boolean };
}

export const newStream: StreamState = { phase: "cold", cursor: -1 };

interface ArrivingEvent {
  /** Only events that can be replayed have a place in the stream. */
  readonly seq?: number;
  /** The reply that it tells of, and whether it ends it; null when it takes messages away. */
  readonly reply?: StreamState["reply"] | null;
}

/** The stream after one more event, or nothing when the event was there before. What the event has overtaken is owed. */
export function receive(stream: StreamState, { seq, reply }: ArrivingEvent): StreamState | undefined {
  let next = stream;
  if (seq !== undefined) {
    const fromSeq = stream.cursor + 1;
    if (seq < fromSeq) return undefined;
    next = { ...next, cursor: seq };
    if (seq > fromSeq) next = owe(next, { reason: "gap", fromSeq, toSeq: seq - 1 });
  }
  if (reply === undefined || (stream.reply?.hasEnded && stream.reply.id === reply?.id)) return next;
  next = { ...next, reply: reply ?? undefined };
  return reply?.hasEnded && stream.owed ? owe(next, { reason: "turnEnded" }) : next;
}

/** The service says that no reply is under way. If one is here, its end was lost. */
export function endTurn(stream: StreamState): StreamState {
  const { reply, owed } = stream;
  const isRunning = reply ? !reply.hasEnded : owed?.reason === "turnRunning";
  if (!isRunning) return stream;
  return owe({ ...stream, reply: reply && { ...reply, hasEnded: true } }, { reason: "turnEnded" });
}

/** The service has sent what it can still send, and tells how far it is. */
export function resume(stream: StreamState, range: ReplayedRange): StreamState {
  const { phase, cursor } = stream;
  const { fromSeq, toSeq, count, truncated, streamState } = range;
  // Whoever is still loading a conversation knows no place in its stream, and misses nothing.
  const knowsPlace = cursor >= 0 || phase === "live";
  const isLost = truncated || (count === 0 && toSeq > cursor && knowsPlace);
  let next = isLost ? owe(stream, { reason: "truncated", fromSeq, toSeq }) : stream;
  if (isLost || count === 0) next = { ...next, cursor: Math.max(cursor, toSeq) };
  if (streamState === "completed") return endTurn(next);
  // Where nothing is known of the turn, its end may never be told.
  const isUnknown = !streamState && next.owed?.reason === "turnRunning";
  return isUnknown ? owe(next, { reason: "turnEnded" }) : next;
}

/** Notes that something is missing. Of a cold conversation nothing is: its first load brings all. */
export function owe(stream: StreamState, recovery: Recovery): StreamState {
  if (stream.phase === "cold") return stream;
  const { owed } = stream;
  const fromSeq = Math.min(owed?.fromSeq ?? Infinity, recovery.fromSeq ?? Infinity);
  const toSeq = Math.max(owed?.toSeq ?? -1, recovery.toSeq ?? -1);
  return {
    ...stream,
    owed: {
      reason: recovery.reason,
      ...(fromSeq < Infinity && { fromSeq }),
      ...(toSeq >= 0 && { toSeq }),
    },
  };
}

/** Tells whether something must be fetched now. */
export function isBehind({ owed }: StreamState): boolean {
  return owed !== undefined && owed.reason !== "turnRunning";
}
