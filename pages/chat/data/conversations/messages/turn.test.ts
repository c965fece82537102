/*
 * Checks when a turn, meaning a question and what became of it, counts as running, ended or
 * failed, and whether a request that was cut off still has to be taken up by the service. A turn
 * combines what is known of the request with the messages and the time since something was heard.
 * The first table passes these straight to turnState; the next tests send them through hearNews
 * first, which works the service's own word into the turn. The rest covers isUntaken and the speed
 * with many turns.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import type { ChatPart } from "#/pages/client/records/part";
import { type ChatMessage, toLiveMessage } from "./chat-message";
import { hearNews, isUntaken, type Turn, turnState } from "./turn";

/**
 * Times are in milliseconds. In the cases below a silence of two minutes is still borne, and one
 * of three is not.
 */
const minute = 60_000;
const question = toLiveMessage({ id: "question", role: "user", parts: [] });
/**
 * The userMessageId ties the reply to the question; without arguments it is a reply that has no
 * parts yet.
 */
const reply = (...parts: ChatPart[]) =>
  toLiveMessage({ id: "reply", role: "assistant", userMessageId: "question", parts });
/**
 * Belongs to the same question as the reply, but must not pass for it: a turn that was cut off
 * stays failed with this error shown, rather than becoming ended.
 */
const localError = toLiveMessage({
  id: "question-error",
  role: "assistant",
  userMessageId: "question",
  parts: [{ kind: "error", errorText: "CHAT_COMPLETION_INTERRUPTED: …" }],
});

const text: ChatPart = { kind: "text", id: "t", text: "Hello" };
/**
 * Says what went wrong, so a refused request with this in its reply is ended: the reader already
 * sees the reason.
 */
const error: ChatPart = { kind: "error", errorText: "Out of tokens" };
const complete: ChatPart = { kind: "complete", reason: "normal" };
/**
 * Ends the reply with an error but has no text for it, so a refused request stays failed and its
 * own reason can still count.
 */
const unexplained: ChatPart = { kind: "complete", reason: "error" };
/**
 * Comes after the "complete" part in one case, which shows that the end needn't be the last part
 * of a reply.
 */
const image: ChatPart = { kind: "tool-call", id: "c", toolName: "image_generation_wait", status: "complete" };

interface Case {
  readonly name: string;
  /**
   * Only what differs from a turn begun elsewhere, which has the request "none".
   */
  readonly turn?: Partial<Turn>;
  /**
   * What follows the question; the question itself is put in front of them for every case.
   */
  readonly messages?: readonly ChatMessage[];
  /** How long nothing has come. */
  readonly silentFor?: number;
  readonly state: "running" | "ended" | "failed";
}

// Many cases come in pairs that differ in one thing. A reply with just an error is running while
// the request is open, since more may come, but ended when there is no request. Likewise an open
// request outlasts an hour of silence, while one that was cut off fails after three minutes.
test.each<Case>([
  { name: "asked a moment ago", turn: { request: "open" }, state: "running" },
  {
    name: "asked an hour ago, and still open",
    turn: { request: "open" },
    silentFor: 60 * minute,
    state: "running",
  },
  {
    name: "cut off, before the clock was set back",
    turn: { request: "cutOff" },
    silentFor: -60 * minute,
    state: "failed",
  },
  {
    name: "the reply is complete",
    turn: { request: "open" },
    messages: [reply(text, complete)],
    state: "ended",
  },
  {
    name: "complete after an error",
    turn: { request: "open" },
    messages: [reply(error, complete)],
    state: "ended",
  },
  { name: "an image after the end", messages: [reply(text, complete, image)], state: "ended" },
  {
    name: "an error may not be the end",
    turn: { request: "open" },
    messages: [reply(error)],
    state: "running",
  },
  { name: "an error that nobody waits behind", messages: [reply(error)], state: "ended" },
  {
    name: "a sub-agent's end is not the reply's",
    messages: [reply({ ...complete, agentId: "a" }, { ...error, agentId: "a" })],
    state: "running",
  },
  {
    name: "the finished reply that a new one shall replace",
    turn: { request: "open", formerReplyId: "reply" },
    messages: [reply(text, complete)],
    state: "running",
  },
  { name: "answered without an end", turn: { request: "answered" }, messages: [reply(text)], state: "ended" },
  { name: "refused before a reply", turn: { request: "refused" }, state: "failed" },
  { name: "refused in mid-reply", turn: { request: "refused" }, messages: [reply(text)], state: "failed" },
  {
    name: "refused, as the reply says",
    turn: { request: "refused" },
    messages: [reply(error)],
    state: "ended",
  },
  {
    name: "refused, as only the request says",
    turn: { request: "refused" },
    messages: [reply(unexplained)],
    state: "failed",
  },
  {
    name: "cut off, and the reply goes on",
    turn: { request: "cutOff" },
    silentFor: 2 * minute,
    state: "running",
  },
  { name: "cut off and silent", turn: { request: "cutOff" }, silentFor: 3 * minute, state: "failed" },
  {
    name: "cut off and silent, with the error shown",
    turn: { request: "cutOff" },
    messages: [reply(text), localError],
    silentFor: 3 * minute,
    state: "failed",
  },
  {
    name: "cut off after the end",
    turn: { request: "cutOff" },
    messages: [reply(complete)],
    silentFor: 3 * minute,
    state: "ended",
  },
  {
    name: "the service had ended it meanwhile",
    turn: { isCompleted: true },
    messages: [reply(text)],
    state: "ended",
  },
  {
    name: "refused, while the service has nothing else to do",
    turn: { request: "refused", isCompleted: true },
    state: "failed",
  },
  { name: "begun elsewhere", messages: [reply(text)], state: "running" },
  { name: "begun elsewhere, and silent", messages: [reply(text)], silentFor: 3 * minute, state: "ended" },
  {
    name: "stopped by the user",
    turn: { request: "open", stopped: "asked" },
    messages: [reply(text)],
    state: "running",
  },
  {
    name: "stopped without a connection",
    turn: { request: "open", stopped: "here" },
    messages: [reply(text)],
    state: "ended",
  },
])("$name: $state", ({ turn, messages = [], silentFor = 0, state }) => {
  // The case is spread last and so overrides the defaults. As heardAt is 0, the time handed to
  // turnState is the length of the silence itself.
  const known: Turn = { userMessageId: "question", request: "none", heardAt: 0, ...turn };
  expect(turnState(known, [question, ...messages], silentFor)).toBe(state);
});

// The ids decide whether the service means this turn. "completed" ends it when the id is its own
// or absent, but not when it is "earlier"; "active" with the id "later" ends it, because the
// service has moved on.
test.each([
  { said: { streamState: "completed" as const, lastCompletedUserMessageId: "question" }, state: "ended" },
  { said: { streamState: "completed" as const }, state: "ended" },
  { said: { streamState: "completed" as const, lastCompletedUserMessageId: "earlier" }, state: "running" },
  { said: { streamState: "active" as const, activeUserMessageId: "question" }, state: "running" },
  { said: { streamState: "active" as const, activeUserMessageId: "later" }, state: "ended" },
  { said: {}, state: "running" },
])("the service says $said: $state", ({ said, state }) => {
  const turn: Turn = { userMessageId: "question", request: "none", heardAt: 0 };
  // The reply has text but no end, and a minute is too short to count as silence. So the turn
  // would be running, as the row without news shows, and "ended" can come only from what the
  // service said.
  expect(turnState(hearNews(turn, said, minute), [question, reply(text)], minute)).toBe(state);
});

test("what the service says of earlier turns doesn't end one that was asked for just now", () => {
  const turn: Turn = { userMessageId: "question", request: "open", heardAt: 0 };
  // The same news ends a turn with the request "none" in the table above. Here the request is
  // open, and without an id the news may be about the turn before.
  expect(turnState(hearNews(turn, { streamState: "completed" }, 1000), [question], 1000)).toBe("running");
});

/**
 * The same question as the service knows it, with a turnId. Zero is a valid one, so a check for
 * truthiness would wrongly take it for unknown.
 */
const counted = toLiveMessage({ id: "question", role: "user", metadata: { turnId: 0 }, parts: [] });

// A new question is untaken while it stands there without a turnId and isn't being answered. A
// repeated one has its turnId already, so there the former reply decides: it is untaken as long as
// that reply is still in the list.
test.each([
  { name: "the service doesn't know it", messages: [question], isUntaken: true },
  { name: "it stands there", messages: [counted], isUntaken: false },
  { name: "it is gone again", messages: [], isUntaken: false },
  { name: "it is being answered", messages: [question], active: "question", isUntaken: false },
  {
    name: "its former reply still stands",
    turn: { isRepeated: true, formerReplyId: "reply" },
    isUntaken: true,
  },
  { name: "its former reply is gone", turn: { isRepeated: true, formerReplyId: "old" }, isUntaken: false },
])("a request that was cut off: $name", ({ turn, messages, active, isUntaken: expected }) => {
  const cutOff: Turn = { userMessageId: "question", request: "cutOff", heardAt: 0, ...turn };
  const news = { activeUserMessageId: active };
  // The rows about repeated questions bring no messages and get a counted question with a finished
  // reply. An empty list is kept as it is, which the row "it is gone again" relies on.
  expect(isUntaken(cutOff, messages ?? [counted, reply(text, complete)], news)).toBe(expected);
});

test("of thousands of turns each finds its reply in a moment", () => {
  const ids = Array.from({ length: 30_000 }, (_, index) => `${index}`);
  // One reply for each question, all in one array that every call gets. Searching it from the
  // start each time would take about 450 million comparisons in total.
  const messages = ids.map((userMessageId) =>
    toLiveMessage({ id: `to ${userMessageId}`, role: "assistant", userMessageId, parts: [complete] }),
  );
  const workedMs = countWork();
  const states = ids.map((userMessageId) =>
    turnState({ userMessageId, request: "none", heardAt: 0 }, messages, 0),
  );
  expect(workedMs()).toBeLessThan(1500);
  // A set with the single value "ended" covers all 30,000 turns at once; one with another state
  // would add a second value.
  expect(new Set(states)).toEqual(new Set(["ended"]));
});
