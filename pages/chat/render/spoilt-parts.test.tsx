/*
 * Drives message parts through reading, bubbles and React views, and checks what ends up in the
 * document. The samples in `parts` are multiplied by spoiltCopies, read again by readPart, put
 * into a TestConversation, and drawn as rows, dialogs and question forms under the one shared
 * `context`. The other test takes a single sample a hundred times over to see that the number of
 * drawn cards stays bounded. In both, fetch is replaced by one that never answers, so the views
 * have only the parts to go by.
 */
import { screen } from "@testing-library/react";
import { Children } from "react";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { spoiltCopies } from "#/base/spoilt-copies";
import { replaceDeployment } from "#/pages/client/deployment";
import { questionsOf, readPart } from "#/pages/client/records/part";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { MessageContext } from "./message-context";
import { MessageRow } from "./message-row";
import { AskUserQuestion } from "./questions/ask-user-question";
import { complete, TestConversation } from "./test-conversation";
import { ToolCallDialog } from "./tool-calls/tool-call-dialog";

afterEach(() => {
  leaveUser();
});

const url = "https://tea.example/cup.png";
const image = { url, revisedPrompt: "A cup", width: 4, height: 3 };
const submit = "merix-api.openai_image_async_submit";
const tasks = [{ index: 0, title: "Cup", task: { taskId: "1" }, output: { images: [image] } }];
/**
 * Not a cloud task by itself: cloudTaskOf also wants packageVersion and blockName as strings, and
 * the zavik_execute_block entry adds those two.
 */
const task = { kind: "long-running-task", transport: "cloud-task", taskID: "1", packageName: "tea" };
const error = { message: "No water" };

/** What the views of tools read of them. */
const calls = {
  run_command: { input: { command: "ls" }, output: { lines: ["a"] }, metadata: { exitCode: 1 } },
  read_file: { input: { filePath: "a.txt" }, status: "error", errorText: "No such file" },
  connector_execute_action: {
    input: { actionId: submit },
    output: { taskId: "1", images: [image] },
    metadata: { imageGeneration: { taskId: "1", status: "failed", error } },
  },
  image_generation_submit_batch: {
    input: { actionId: submit, items: [{ title: "Cup" }] },
    output: { items: tasks },
  },
  zavik_download_package: { input: { packageName: "tea" }, status: "error", progress: 5 },
  zavik_execute_block: {
    input: { packageName: "tea", blockName: "brew" },
    output: { __zavikExecution: { ...task, packageVersion: "1.0.0", blockName: "brew" } },
  },
};

const question = { question: "Tea?", header: "Drink", options: [{ label: "Yes", description: "Green" }] };
const answers = { status: "complete", result: [{ question: "Tea?", answer: ["Yes"] }] };

/**
 * The tool calls can all have the id "1", because each copy is later put into a conversation of
 * its own.
 */
const parts = [
  ...Object.entries(calls).map(([toolName, call]) => ({ kind: "tool-call", id: "1", toolName, ...call })),
  { kind: "text", id: "1", text: "Tea" },
  { kind: "attachment", content: [{ url, name: "cup.png", type: "image/png", size: 3 }] },
  { kind: "request", name: "ask_user_questions", arguments: { questions: [question] }, response: answers },
  {
    kind: "preview",
    previews: { cups: { type: "table", data: { columns: ["cup"], rows: [["1"]], row_count: 1 } } },
  },
  { kind: "deep-research-part", researchId: "1", partKind: "web-sites", websites: [{ url, title: "Tea" }] },
  { kind: "error", errorText: "No water" },
];

/**
 * Holds just three cells, hence the cast to never where it is provided. String serves as the path
 * function: given a text, it returns the same text.
 */
const context = { isRunning$: cell(false), agent$: cell(undefined), toHostPaths$: cell(String) };

test("of a hundred calls that may all show the result of one task, the first are drawn", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  vi.stubGlobal("fetch", () => new Promise(noop));
  const call = { kind: "tool-call", toolName: "zavik_execute_block", ...calls.zavik_execute_block };
  const conversation = new TestConversation();
  // The hundred calls differ in their own ids, "0" to "99", but their output names the same task
  // "1".
  conversation.reply(
    "reply",
    Array.from({ length: 100 }, (_, id) => readPart({ ...call, id: `${id}` })!),
  );
  const rows = conversation.rows$.peek().map((row) => <MessageRow key={row.key} row={row} />);
  await renderForUser(<MessageContext value={context as never}>{rows}</MessageContext>);
  expect(screen.getAllByTestId("long-running-task-card")).toHaveLength(20);
});

test("whatever stands in a field of an answer, all of it is drawn", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  vi.stubGlobal("fetch", () => new Promise(noop));
  // Keeps the console quiet and records what React and the views report, which is read again after
  // rendering.
  const logged = vi.spyOn(console, "error").mockReturnValue();
  const views = parts.flatMap(spoiltCopies).map((copy) => {
    const part = readPart(copy);
    // A copy can be too spoilt to be read as a part at all; it then adds no views.
    if (!part) return [];
    const conversation = new TestConversation();
    conversation.reply("reply", [part, complete]);
    const questions = part.kind === "request" ? questionsOf(part) : [];
    return [
      ...conversation.rows$.peek().map((row) => <MessageRow key={row.key} row={row} />),
      ...conversation.bubbles.map((bubble) =>
        "call" in bubble ? <ToolCallDialog key={bubble.key} bubble={bubble} title="" onClose={noop} /> : null,
      ),
      questions.length > 0 && (
        <AskUserQuestion
          key="asked"
          questions={questions}
          onChoose={noop}
          onAnswer={vi.fn()}
          onCancel={vi.fn()}
        />
      ),
    ];
  });
  // Many conversations yield rows with the same keys. Children.toArray flattens the nested lists
  // and prefixes each key by its place, so the keys don't clash, and it drops the null and false
  // entries.
  await renderForUser(<MessageContext value={context as never}>{Children.toArray(views)}</MessageContext>);
  // Only Error objects count here, so warnings that are logged as plain strings don't fail the
  // test.
  expect(logged.mock.calls.flat().filter((each) => each instanceof Error)).toEqual([]);
  // An object put into a string becomes "[object Object]", so this finds a field that was printed
  // as text without a look at its type.
  expect(document.body.innerHTML).not.toContain("[object ");
});
