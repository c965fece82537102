import { expect, test } from "vitest";
import type { ChatPart } from "#/pages/client/records/part";
import { toLiveMessage } from "./chat-message";
import { analyzeMessageParts } from "./part-groups";

const analyze = (parts: ChatPart[], options?: Parameters<typeof analyzeMessageParts>[1]) =>
  analyzeMessageParts(toLiveMessage({ id: "r", role: "assistant", parts }).parts$.peek(), options);

const text = (content: string, owner = {}): ChatPart => ({ kind: "text", text: content, ...owner });
/**
 * The id is the tool's name unless the fields replace it, so two calls of one tool share an id
 * here.
 */
const call = (toolName: string, fields = {}): ChatPart => ({
  kind: "tool-call",
  id: toolName,
  toolName,
  status: "complete",
  ...fields,
});
const request: ChatPart = { kind: "request", id: "q", name: "ask_user_questions" };
const complete: ChatPart = { kind: "complete", reason: "normal" };

test("a sub-agent's parts and a research run get the start that they lack, once", () => {
  const step = {
    kind: "deep-research-part",
    id: "s",
    researchId: "r",
    partKind: "answer",
    status: "complete",
  } as const;
  const parts = [
    text("a", { agentId: "a" }),
    text("b", { agentId: "b" }),
    text("a2", { agentId: "a" }),
    step,
  ];
  // The start of "b" comes last, behind its text, and still counts: starts are collected from all
  // parts before any is inserted. So "a" gets one before its first text, and "b" gets none.
  const analysis = analyze([...parts, { kind: "sub-task-start", id: "b" }]);
  expect(analysis.parts.map(({ kind }) => kind)).toEqual([
    "sub-task-start",
    "text",
    "text",
    "text",
    "deep-research-start",
    "deep-research-part",
    "sub-task-start",
  ]);
  // Two texts and no start: the inserted start carries the sub-agent's id as its own id, not as
  // agentId, and so stays on the main level.
  expect(analysis.subTasks.get("a")).toHaveLength(2);
  expect(analysis.mainLevelParts.map(({ kind }) => kind)).not.toContain("text");
});

// A late call behind the end leaves the reply complete. The end of sub-agent "a" doesn't count for
// the reply, unless the scope is "all".
test.each([
  { parts: [], state: { isMessageComplete: false, isWaitingUserInput: false } },
  { parts: [text("a"), request], state: { isMessageComplete: false, isWaitingUserInput: true } },
  { parts: [{ ...request, done: true }], state: { isMessageComplete: false, isWaitingUserInput: false } },
  { parts: [complete, call("late")], state: { isMessageComplete: true, isWaitingUserInput: false } },
  { parts: [{ ...complete, agentId: "a" }], state: { isMessageComplete: false, isWaitingUserInput: false } },
  {
    parts: [{ kind: "sub-task-complete", agentId: "a" }],
    scope: "all" as const,
    state: { isMessageComplete: true, isWaitingUserInput: false },
  },
] satisfies { parts: ChatPart[]; scope?: "all"; state: object }[])(
  "completion of $parts: $state",
  ({ parts, scope, state }) => {
    expect(analyze(parts, { statusScope: scope })).toMatchObject(state);
  },
);

test("a planning phase reaches to its end, or to the last part", () => {
  const enter = call("enter_planning_mode", { input: { reason: "big" } });
  const exit = call("exit_planning_mode");
  const { planningGroups } = analyze([
    exit,
    enter,
    text("a"),
    enter,
    exit,
    text("b"),
    enter,
    text("c"),
    enter,
  ]);
  // The exit at 0 closes nothing, and the enter at 3 lies within the phase begun at 1, which ends
  // at 4. The phase from 6 stays open, and the enter at 8 begins no other.
  expect(planningGroups).toMatchObject([
    { startIndex: 1, endIndex: 4, reason: "big" },
    { startIndex: 6, endIndex: undefined },
  ]);
});

test("a research run gathers its own steps, its end and the call that ordered it", () => {
  const start = (researchId: string): ChatPart => ({
    kind: "deep-research-start",
    id: researchId,
    researchId,
  });
  const step = (researchId: string, id: string): ChatPart => ({
    kind: "deep-research-part",
    id,
    researchId,
    partKind: "answer",
    status: "complete",
  });
  const report = { url: "https://files.example/report", resourceId: "f" };
  // The output is JSON text here and a record in the later call, as both forms are read. It has no
  // summary, which becomes an empty text.
  const order = call("deep_research", { output: JSON.stringify({ researchId: "one", report, access: {} }) });
  const { deepResearchGroups } = analyze([
    order,
    start("one"),
    step("one", "1"),
    start("two"),
    start("one"),
    text("between"),
    step("one", "2"),
    { kind: "deep-research-complete", researchId: "one", reason: "normal" },
    call("deep_research", { output: { researchId: "two", report: { url: "no resource" } } }),
    step("two", "3"),
  ]);
  // The second start of "one", at 4, falls into its own run and opens no group. Steps go to their
  // run by researchId, so "two" may begin at 3 while "one" goes on until 7.
  expect(deepResearchGroups).toMatchObject([
    {
      researchId: "one",
      startIndex: 1,
      endIndex: 7,
      partIndices: [2, 6],
      toolCallIndex: 0,
      delivery: { researchId: "one", report, summary: "", access: {} },
    },
    { researchId: "two", startIndex: 3, partIndices: [9] },
  ]);
  // The report for "two" lacks a resourceId, so its output yields no delivery and nothing ties
  // that call to the run. The run has no end part either; both fields must be absent for this to
  // hold.
  expect(deepResearchGroups[1]?.endIndex ?? deepResearchGroups[1]?.toolCallPart).toBeUndefined();
});

test("later todo items win, those of the conversation last", () => {
  const item = (title: string) => ({ id: "1", todoKey: "1", title, status: "completed" as const });
  const lists = ["first", "second"].map((title): ChatPart => ({ kind: "todo-list", items: [item(title)] }));
  expect(analyze(lists).todoRecordByKey.get("1")?.title).toBe("second");
  const analysis = analyze(lists, { conversationTodoList: [item("third")] });
  expect(analysis.todoRecordByKey.get("1")?.title).toBe("third");
});
