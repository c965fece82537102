import { expect, test } from "vitest";
import { endTurn, isBehind, newStream, receive, resume, type StreamState } from "./stream-state";

const live: StreamState = { phase: "live", cursor: 2 };
const running: StreamState = { ...live, owed: { reason: "turnRunning" } };
const part = { id: "r", hasEnded: false };
const end = { id: "r", hasEnded: true };

test.each([
  { name: "the next event", stream: live, seq: 3, cursor: 3 },
  { name: "a repeated one", stream: live, seq: 2, cursor: undefined },
  { name: "one without a place", stream: live, seq: undefined, cursor: 2 },
  {
    name: "one that has overtaken two",
    stream: live,
    seq: 5,
    cursor: 5,
    owed: { reason: "gap", fromSeq: 3, toSeq: 4 },
  },
  {
    name: "a second gap",
    stream: { ...live, owed: { reason: "gap", fromSeq: 1, toSeq: 1 } as const },
    seq: 5,
    cursor: 5,
    owed: { reason: "gap", fromSeq: 1, toSeq: 4 },
  },
  {
    name: "a gap that the first load will fill",
    stream: { ...live, phase: "cold" as const },
    seq: 5,
    cursor: 5,
  },
  {
    name: "the first event of all, lost before",
    stream: { ...live, cursor: -1 },
    seq: 1,
    cursor: 1,
    owed: { reason: "gap", fromSeq: 0, toSeq: 0 },
  },
  { name: "the end of a reply that was whole", stream: live, seq: 3, reply: end, cursor: 3 },
  {
    name: "the end of a reply that was pieced together",
    stream: running,
    seq: 3,
    reply: end,
    cursor: 3,
    owed: { reason: "turnEnded" },
  },
  {
    name: "a late part of a reply that has ended",
    stream: { ...running, reply: end },
    seq: 3,
    reply: part,
    cursor: 3,
    owed: { reason: "turnRunning" },
  },
])("after $name", ({ stream, seq, reply, cursor, owed }) => {
  const next = receive(stream, { seq, reply });
  expect([next?.cursor, next?.owed]).toEqual([cursor, owed]);
});

test("a turn that the service has ended is fetched when its end was lost", () => {
  expect(isBehind(endTurn({ ...live, reply: part }))).toBe(true);
  expect(isBehind(endTurn({ ...live, reply: end }))).toBe(false);
  expect(isBehind(running)).toBe(false);
});

const nothing = { conversationId: "c", fromSeq: 3, toSeq: 2, count: 0 };

test.each([
  { name: "nothing new", stream: live, range: nothing, cursor: 2, behind: false },
  {
    name: "events that follow",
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
    name: "events that are gone without a word",
    stream: live,
    range: { ...nothing, toSeq: 4 },
    cursor: 4,
    behind: true,
  },
  {
    name: "the place of a conversation that loads",
    stream: { ...newStream, phase: "snapshot" as const },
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
  { name: "no word of the turn", stream: running, range: nothing, cursor: 2, behind: true },
])("resumed with $name", ({ stream, range, cursor, behind }) => {
  const next = resume(stream, range);
  expect([next.cursor, isBehind(next)]).toEqual([cursor, behind]);
});
