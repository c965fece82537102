/*
 * Follows message parts all the way to the bubbles of a conversation. A test asks and replies
 * through a TestConversation, then compares its bubbles, or an outline with one line for each row
 * on the screen. Replying again under the same id replaces the parts of that reply, which is how a
 * reply that is still arriving is played. Besides the table of single cases there are random
 * sequences, large inputs with a limit on the time they take, and checks that unchanged bubbles
 * stay the same objects.
 */
import { expect, test, vi } from "vitest";
import { countWork } from "#/base/count-work";
import { seededRandom } from "#/base/seeded-random";
import type { ChatPart, ChatPartOf, TodoItem } from "#/pages/client/records/part";
import { partKey } from "../data/transport/plain-message";
import { call, complete, TestConversation, text } from "./test-conversation";

const running = { status: "running" } as const;
const one = { activeTodoKey: "one" };
const helper = { agentId: "helper" };
const enter = call("enter_planning_mode", { input: { reason: "Plan" } });
const exit = call("exit_planning_mode");
/**
 * In a start, the id is the new helper, and agentId, where there is one, is the helper that
 * started it. Without an agentId this task belongs to the reply itself.
 */
const task: ChatPart = { kind: "sub-task-start", id: "helper", description: "Help" };
const taskEnd: ChatPart = { kind: "sub-task-complete", id: "helper", ...helper };
const research: ChatPartOf<"deep-research-start"> = {
  kind: "deep-research-start",
  id: "r",
  researchId: "r",
  description: "Why",
};
/**
 * Belongs to the research above through the researchId they share, and appears in its line as "1
 * steps".
 */
const step: ChatPartOf<"deep-research-part"> = {
  kind: "deep-research-part",
  id: "s",
  researchId: "r",
  partKind: "answer",
  status: "complete",
};
const todo = (status: TodoItem["status"]): ChatPart => ({
  kind: "todo-list",
  id: "todos",
  items: [{ id: "1", todoKey: "one", activeTitle: "Doing one", status }],
});

test.each<{ name: string; parts: ChatPart[]; shown: string[] }>([
  {
    name: "a finished tool call leaves nothing, a failed one does",
    parts: [
      call("bash"),
      call("ls", { errorText: "exit 1" }),
      call("rm", { metadata: { status: "failed" } }),
    ],
    shown: ["tool-call ls complete exit 1", "tool-call rm complete Tool execution failed"],
  },
  {
    name: "a tool that its reply has left running has failed",
    parts: [call("bash", running), { kind: "thinking", id: "t", text: "hm" }, text("a"), complete],
    shown: ["tool-call bash error", "a"],
  },
  {
    name: "the error of a reply explains a call that it has cut off, not one that was done",
    parts: [call("ls"), call("bash", running), { kind: "error", errorText: "boom" }],
    shown: ["tool-call bash error boom", "error boom"],
  },
  {
    name: "a package whose fetch was cancelled hasn't failed",
    parts: [
      call("zavik_download_package", { status: "aborted", errorText: "no", input: { packageName: "tea" } }),
    ],
    shown: ["package tea aborted"],
  },
  {
    name: "a stopped reply takes its tools with it",
    parts: [call("bash", running), { kind: "complete", reason: "aborted", abortMessage: "why" }],
    shown: ["stopped why"],
  },
  {
    name: "an error that only the end tells of, after a part of a kind that nobody here knows",
    parts: [
      text("a"),
      { kind: "hologram" } as never,
      { kind: "complete", reason: "error", errorText: "boom" },
    ],
    shown: ["a", "error boom"],
  },
  {
    name: "a planning phase with its own parts",
    parts: [text("a"), enter, text("b"), todo("in-progress"), exit, text("c")],
    shown: ["a", "Plan (completed): b", "c"],
  },
  {
    name: "a planning phase that the reply never left",
    parts: [enter, text("a"), text("b", one), complete],
    shown: ["Plan (completed): a | one (completed): b"],
  },
  {
    name: "a todo item gathers what is done for it, in a planning phase too",
    parts: [
      todo("completed"),
      enter,
      text("a", one),
      text("b"),
      exit,
      text("c", one),
      text("d"),
      text("e", one),
    ],
    shown: ["Plan (completed): b", "Doing one (completed): a | c | e", "d"],
  },
  {
    name: "a sub-agent's work stands in its sub-task alone",
    parts: [text("a", one), { ...task, ...one }, text("b", { ...helper, ...one }), { ...taskEnd, ...one }],
    shown: ["one (in-progress): a", "Help (completed): one (completed): b"],
  },
  {
    name: "what is done for a todo item is called what a tool tells of the item, if that is a text",
    parts: [
      call("todo", { output: { todoKey: "one", title: "Make tea", activeTitle: {}, status: "boiling" } }),
      text("a", one),
    ],
    shown: ["Make tea (in-progress): a"],
  },
  {
    name: "sub-agents of sub-agents, within a planning phase",
    parts: [enter, task, { kind: "sub-task-start", id: "x", ...helper }, text("a", { agentId: "x" }), exit],
    shown: ["Plan (completed): Help (in-progress): undefined (in-progress): a"],
  },
  {
    name: "research stands where it began, with the call that ordered it",
    parts: [
      call("deep_research", { id: "r", ...running }),
      text("a", one),
      { ...research, ...one },
      step,
      text("b", one),
    ],
    shown: ["one (in-progress): a | b", "Why (in-progress): 1 steps"],
  },
  {
    name: "answers stand beside the headers of their questions",
    parts: [
      {
        kind: "request",
        id: "q",
        name: "ask_user_questions",
        arguments: JSON.stringify({ questions: [{ question: " Who? ", header: "Person" }] }),
        response: { status: "complete", result: [{ question: "Who?", answer: ["Ann", "Bo"] }] },
      },
    ],
    shown: ["Person: Ann, Bo"],
  },
])("$name", ({ parts, shown }) => {
  const conversation = new TestConversation();
  conversation.ask("question");
  conversation.reply("reply", parts);
  // The first line is the user's question, the same for all rows. Nothing here sets answering$,
  // and no row expects the "..." of a reply under way.
  expect(conversation.outline.slice(1)).toEqual(shown);
});

test("a reply chooses its icon, and no other look by which it could cover the window", () => {
  // The third value holds a proper icon beside another class. It is refused as a whole, not cut
  // down to its icon.
  const icons = ["i-hugeicons:idea-01", "_veil_16a2t_1", "i-codicon:note _veil_16a2t_1"].map((icon) => {
    const conversation = new TestConversation();
    conversation.answering$.set("question");
    conversation.ask("question");
    conversation.reply("reply", [{ kind: "thinking", id: "t", text: "hm", icon }]);
    // Bubbles of other kinds give false and a refused icon gives undefined. The search passes over
    // both, so undefined in the result means that no icon was found.
    return conversation.bubbles.map((bubble) => bubble.kind === "thinking" && bubble.icon).find(Boolean);
  });
  expect(icons).toEqual(["i-hugeicons:idea-01", undefined, undefined]);
});

test("whatever comes in whatever order is shown once, and the same as if it had come at once", () => {
  // With a fixed seed each run goes through the same 200 rounds of 14 draws, so a round that fails
  // will fail again.
  const random = seededRandom(7);
  // An item that is listed more than once is drawn more often: text stands for three of the eight
  // parts below, and undefined for two of the four agents.
  const oneOf = <T>(...items: T[]) => items[Math.floor(random() * items.length)]!;
  for (let round = 0; round < 200; round++) {
    const live = new TestConversation();
    const parts: ChatPart[] = [];
    for (let count = 0; count < 14; count++) {
      const owner = {
        agentId: oneOf(undefined, undefined, "x", "y"),
        activeTodoKey: oneOf(undefined, "one", "two"),
      };
      const part = oneOf<ChatPart>(
        text(`${count}`, owner),
        text(`${count}`, owner),
        text(`${count}`, owner),
        { ...call(oneOf("enter_planning_mode", "exit_planning_mode", "bash"), owner), id: `${count}` },
        { kind: "sub-task-start", id: oneOf("x", "y") },
        { kind: "sub-task-complete", agentId: oneOf("x", "y") },
        { ...research, ...owner },
        { ...step, ...owner },
      );
      // A part that comes again under its id takes the place of the first one.
      const key = partKey(part);
      // One part is kept for each key, so a second start of "x" isn't added to what the other
      // conversation gets at once. Parts without a key are all kept.
      if (!key || !parts.some((each) => partKey(each) === key)) parts.push(part);
      // A copy, because the array goes on growing after the conversation has received it.
      live.reply("reply", [...parts]);
      // The read brings the bubbles up to date after every part. What was kept from one state then
      // takes part in the next, and the comparison below would reveal anything stale.
      void live.bubbles;
    }
    const whole = new TestConversation();
    whole.reply("reply", parts);
    expect(live.bubbles).toEqual(whole.bubbles);
    // Each text is a number of its own, so the numbers in the outline tell which texts are shown.
    // The count in a line such as "1 steps" isn't one of them and is left out.
    const texts = live.outline.join(" ").match(/\b\d+\b(?! steps)/g) ?? [];
    const said = parts.flatMap((part) => (part.kind === "text" ? part.text : []));
    // Sorted, because groups may move texts away from the order they came in. A text that is lost
    // or shown twice makes the lists differ, and the parts are printed with the failure.
    expect(texts.toSorted(), JSON.stringify(parts)).toEqual(said.toSorted());
  }
});

test("helpers within helpers are followed only so deep, however many there are", () => {
  const conversation = new TestConversation();
  // Each helper is started by the one before it, which makes a single chain of 5000 levels.
  const agentId = (index: number) => (index > 0 ? { agentId: `${index - 1}` } : {});
  conversation.reply(
    "reply",
    Array.from({ length: 5000 }, (_, index) => ({
      kind: "sub-task-start",
      id: `${index}`,
      description: "Help",
      ...agentId(index),
    })),
  );
  // The outermost helper and ten levels within it are shown.
  expect(conversation.outline[0]?.match(/Help/g)?.length).toBe(11);
});

test("helpers that start each other again and again are shown once", () => {
  const conversation = new TestConversation();
  // Ten levels stay below the eleven that the test above allows, so the limit on depth cuts
  // nothing off here. Sent twice, the starts would give more than ten titles if repeats counted.
  const levels = Array.from({ length: 10 }, (_, level): ChatPart => {
    const owner = level > 0 ? { agentId: `${level - 1}` } : {};
    return { kind: "sub-task-start", id: `${level}`, description: "Help", ...owner };
  });
  conversation.reply("reply", [...levels, ...levels]);
  expect(conversation.outline.join().match(/Help/g)).toHaveLength(10);
});

test("what is done for thousands of todo items is sorted in a moment", () => {
  const conversation = new TestConversation();
  const keys = Array.from({ length: 5000 }, (_, index) => `${index}`);
  const items = keys.map((todoKey): TodoItem => ({ id: todoKey, todoKey, status: "completed" }));
  const parts = keys.map((activeTodoKey) => text(activeTodoKey, { activeTodoKey }));
  conversation.reply("reply", [{ kind: "todo-list", id: "todos", items }, ...parts]);
  // Counting begins once the parts are built and handed over. Going through all 5000 items for
  // each of the 5000 texts would take 25 million steps.
  const workedMs = countWork();
  expect(conversation.bubbles.length).toBe(parts.length);
  expect(workedMs()).toBeLessThan(1500);
});

test("thousands of researches are sorted in a moment", () => {
  const conversation = new TestConversation();
  // Each call names a research that none of the starts has. Looking through all 3000 starts in
  // vain for each of the 3000 calls would take nine million steps.
  const output = JSON.stringify({ researchId: "another", report: { url: "", resourceId: "" } });
  const parts = Array.from({ length: 3000 }, (_, index): ChatPart[] => [
    { kind: "deep-research-start", id: `${index}`, researchId: `${index}` },
    { kind: "tool-call", id: `call ${index}`, toolName: "deep_research", status: "complete", output },
  ]);
  conversation.reply("reply", parts.flat());
  const workedMs = countWork();
  // One bubble for each start, while the finished calls leave nothing.
  expect(conversation.bubbles.length).toBe(3000);
  expect(workedMs()).toBeLessThan(1500);
});

test("thousands of replies to one question are shown in a moment", () => {
  const conversation = new TestConversation();
  conversation.ask("question");
  for (let index = 0; index < 5000; index++) conversation.reply(`${index}`, [text("Hello")]);
  const workedMs = countWork();
  // The question and one text from each of the 5000 replies.
  expect(conversation.bubbles.length).toBe(5001);
  expect(workedMs()).toBeLessThan(1500);
});

test("an image within the user's text goes with the words after it, other files stand alone", () => {
  const inline = (url: string): ChatPart => ({ kind: "attachment", content: { url, display: "inline" } });
  const list = (...urls: string[]): ChatPart => ({
    kind: "attachment",
    content: urls.map((url) => ({ url })),
  });
  const conversation = new TestConversation();
  // The inline a.png passes over the empty text and goes with "hello", but f.png has no words
  // after it and stands as a file. A list of images alone becomes one row of images, while the pdf
  // beside e.png makes both stand as files.
  conversation.ask("question", [
    inline("a.png"),
    text(""),
    list("b.png", "c.png"),
    text("hello"),
    list("d.pdf", "e.png"),
    inline("f.png"),
  ]);
  expect(conversation.outline).toEqual([
    "images b.png c.png",
    "> a.png hello",
    "file d.pdf",
    "file e.png",
    "file f.png",
  ]);
});

test("a token reaches its own text, and a new message leaves the others as they are", () => {
  const conversation = new TestConversation();
  const { answering$, rows$ } = conversation;
  conversation.ask("question");
  answering$.set("question");
  expect(conversation.outline).toEqual(["> ?", "..."]);
  conversation.reply("reply", [text("", { id: "t", done: false })]);
  const [, row] = rows$.peek();
  const listener = vi.fn<() => void>();
  const stop = row!.bubbles$.subscribe(listener);
  const [part] = conversation.messages$.peek()[1]!.parts$.peek();
  if (part?.kind !== "text") throw new Error("The reply has no text");
  // Written straight into the cell of the text, as a token would be, without touching the message
  // or its list of parts.
  for (const content of ["a", "ab", "abc"]) part.text$.set(content);
  // Three tokens cause one call, not three: the later ones reach text$ alone, and the list of
  // bubbles isn't announced again.
  expect(listener).toHaveBeenCalledTimes(1);
  expect(conversation.outline).toEqual(["> ?", "abc", "..."]);
  stop();

  conversation.reply("reply", [text("abc"), call("bash", running)]);
  const [question, answer] = conversation.bubbles;
  conversation.ask("next");
  answering$.set("next");
  // Once the next question is being answered, the call that was left running shows as an error and
  // the loading line moves to the end.
  expect(conversation.outline).toEqual(["> ?", "abc", "tool-call bash error", "> ?", "..."]);
  expect(conversation.bubbles[0]).toBe(question);
  // The first reply has been worked out anew, since its call now shows an error, and still its
  // text must be the very same object, not merely an equal one.
  expect(conversation.bubbles[1]).toBe(answer);
});
