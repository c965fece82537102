/*
 * Checks the transitions of a conversation's stream state without a socket or a clock: a state and
 * one input go in, and the state that comes out is compared. The tables tell two conditions apart:
 * lacking events, where a gap is still open, and being behind, where something is owed that
 * further events alone don't supply. The states below are shared by the cases, which spread them
 * to vary a field.
 */
import { expect, test } from "vitest";
import {
  endTurn,
  giveUp,
  isBehind,
  lacksEvents,
  newStream,
  owe,
  receive,
  resume,
  type StreamState,
} from "./stream-state";

/**
 * Cursor and newest are both 2, so nothing is missing and 3 is the next number. The numbers in the
 * cases below build on this.
 */
const live: StreamState = { ...newStream, phase: "live", cursor: 2, isPlaced: true, newest: 2 };
const shown: StreamState = { ...newStream, phase: "shown" };
const begun: StreamState = { ...newStream, phase: "live", isPlaced: true };
const running: StreamState = { ...live, owed: { reason: "turnRunning" } };
const part = { id: "r", hasEnded: false };
const end = { id: "r", hasEnded: true };

// A row that leaves out lacks or behind expects false for it. With the cursor at 2, event 5 is
// refused because 3 and 4 are missing, and the cursor stays. If 3 then comes while newest is 5, it
// is taken, but 4 and 5 are still lacking. A cold stream takes 5 at once.
test.each([
  { name: "the next event", stream: live, seq: 3, taken: true, cursor: 3 },
  { name: "a repeated one", stream: live, seq: 2, taken: false, cursor: 2 },
  { name: "one without a place", stream: live, seq: undefined, taken: true, cursor: 2 },
  { name: "one that has overtaken two", stream: live, seq: 5, taken: false, cursor: 2, lacks: true },
  {
    name: "one before those",
    stream: { ...live, newest: 5 },
    seq: 3,
    taken: true,
    cursor: 3,
    lacks: true,
  },
  {
    name: "the last of those that were missing",
    stream: { ...live, newest: 3 },
    seq: 3,
    taken: true,
    cursor: 3,
  },
  {
    name: "a gap that the first load will fill",
    stream: { ...live, phase: "cold" as const },
    seq: 5,
    taken: true,
    cursor: 5,
  },
  { name: "the first one of a conversation that is shown", stream: shown, seq: 7, taken: true, cursor: 7 },
  {
    name: "one that the first one of such a conversation has overtaken",
    stream: receive(shown, { seq: 7 }).stream,
    seq: 6,
    taken: false,
    cursor: 7,
    behind: true,
  },
  {
    name: "the first one of a conversation that began here",
    stream: begun,
    seq: 0,
    taken: true,
    cursor: 0,
  },
  {
    name: "one of such a conversation that may be the first, or the second",
    stream: begun,
    seq: 1,
    taken: true,
    cursor: 1,
    behind: true,
  },
])("after $name", ({ stream, seq, taken, cursor, lacks = false, behind = false }) => {
  const { stream: next, isTaken } = receive(stream, { seq });
  expect([isTaken, next.cursor, lacksEvents(next), isBehind(next)]).toEqual([taken, cursor, lacks, behind]);
});

// Number 3 follows the cursor in each row, so the outcome depends on the reply and on what was
// owed before, not on a gap.
test.each([
  { name: "that was whole", stream: live, reply: end, owed: undefined },
  { name: "that was pieced together", stream: running, reply: end, owed: "turnEnded" },
  { name: "that has ended before", stream: { ...running, reply: end }, reply: part, owed: "turnRunning" },
])("an event of a reply $name", ({ stream, reply, owed }) => {
  expect(receive(stream, { seq: 3, reply }).stream.owed?.reason).toBe(owed);
});

// The first reply names no question and still counts as the one that ended; a reply that names
// another question is left alone.
test.each([
  { name: "whose end was lost", reply: part, behind: true },
  { name: "that has ended", reply: end, behind: false },
  { name: "to another message", reply: { ...part, userMessageId: "other" }, behind: false },
])("the service has nothing more to say of a reply $name", ({ reply, behind }) => {
  expect(isBehind(endTurn({ ...live, reply }, "question"))).toBe(behind);
});

/**
 * An empty range: it starts right after cursor 2 and ends before its own start, so it holds no
 * events.
 */
const nothing = { conversationId: "c", fromSeq: 3, toSeq: 2, count: 0 };

// For toSeq 4, a count of 2 means that 3 and 4 are still to come, so the cursor waits at 2. A
// count of 0 means that they are lost: the cursor jumps to 4 and the stream is behind. A shown
// conversation has no place yet, so it takes over 4 and owes nothing.
test.each([
  { name: "nothing new", stream: live, range: nothing, cursor: 2, behind: false },
  {
    name: "events that are on their way",
    stream: live,
    range: { ...nothing, toSeq: 4, count: 2 },
    cursor: 2,
    behind: false,
  },
  {
    name: "a replay that was cut",
    stream: live,
    range: { ...nothing, toSeq: 4, count: 2, truncated: true },
    cursor: 4,
    behind: true,
  },
  {
    name: "events from a later place on",
    stream: live,
    range: { ...nothing, fromSeq: 4, toSeq: 5, count: 2 },
    cursor: 5,
    behind: true,
  },
  {
    name: "events that are gone without a word",
    stream: live,
    range: { ...nothing, toSeq: 4 },
    cursor: 4,
    behind: true,
  },
  {
    name: "the place of a conversation that is shown",
    stream: shown,
    range: { ...nothing, toSeq: 4 },
    cursor: 4,
    behind: false,
  },
  {
    name: "a turn that goes on",
    stream: running,
    range: { ...nothing, streamState: "active" as const },
    cursor: 2,
    behind: false,
  },
  {
    name: "the end of a turn that goes on here",
    stream: { ...live, reply: part },
    range: { ...nothing, streamState: "completed" as const },
    cursor: 2,
    behind: true,
  },
  {
    name: "the answer to another message",
    stream: { ...live, reply: { ...part, userMessageId: "question" } },
    range: { ...nothing, streamState: "active" as const, activeUserMessageId: "other" },
    cursor: 2,
    behind: true,
  },
  { name: "no word of the turn", stream: running, range: nothing, cursor: 2, behind: true },
])("resumed with $name", ({ stream, range, cursor, behind }) => {
  const next = resume(stream, range);
  expect([next.cursor, isBehind(next)]).toEqual([cursor, behind]);
});

test("events that can't be had any more are made up for, and those after them are taken", () => {
  // With the cursor at 2 and newest at 5, the debt covers 3 to 5. That 6 is taken next shows that
  // the gap no longer blocks the stream.
  const next = giveUp({ ...live, newest: 5 }, "gap");
  expect(next.owed).toEqual({ reason: "gap", fromSeq: 3, toSeq: 5 });
  expect(receive(next, { seq: 6 }).isTaken).toBe(true);
});

test("a conversation that lacks events isn't whole because its place is known", () => {
  // The later, weaker reason must not replace the first, or the range 3 to 4 would be forgotten.
  const lacking = owe(shown, { reason: "truncated", fromSeq: 3, toSeq: 4 });
  expect(owe(lacking, { reason: "position" }).owed).toEqual(lacking.owed);
});
