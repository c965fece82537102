/*
 * Renders two cards whose names and answers are extremely long and checks that no title and no
 * single text in the page exceeds 5,000 characters.
 */
import { expect, test, vi } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import type { Bubble, ToolCallBubble } from "./bubble";
import { CloudTaskCard } from "./cloud-task-card";
import { AnswersCard } from "./questions/answers-card";

/**
 * 50,000 characters, ten times what the test allows.
 */
const endless = "word ".repeat(10_000);
const frame = { key: "", role: "assistant", hasAvatar: false } as const satisfies Partial<Bubble>;
const task = {
  kind: "long-running-task",
  transport: "cloud-task",
  taskID: endless,
  packageName: endless,
  packageVersion: endless,
  blockName: endless,
};
const call: ToolCallBubble["call"] = {
  kind: "tool-call",
  id: "",
  toolName: "zavik_execute_block",
  status: "complete",
  output: { __zavikExecution: task },
};

const answers = [{ question: endless, answer: endless }];

test.each([
  ["answers", () => <AnswersCard bubble={{ ...frame, kind: "answers", answers } as never} />],
  [
    "task",
    () => <CloudTaskCard bubble={{ ...frame, kind: "cloud-task", status: "complete", call } as never} />,
  ],
])("the card of the %s draws no endless line", (_, draw) => {
  // A request that never settles keeps the test off the network and the card in its state before
  // an answer.
  vi.stubGlobal("fetch", () => new Promise(() => {}));
  const { container } = renderInEnglish(draw());
  const elements = [...container.querySelectorAll<HTMLElement>("*")];
  // Takes the title and the direct text nodes of each element. Reading textContent instead would
  // add up the texts of all descendants and measure no single one.
  const texts = elements.flatMap(({ title, childNodes }) => [
    title,
    ...Array.from(childNodes, (node) => (node instanceof Text ? node.data : "")),
  ]);
  expect(Math.max(...texts.map(({ length }) => length))).toBeLessThanOrEqual(5000);
});
