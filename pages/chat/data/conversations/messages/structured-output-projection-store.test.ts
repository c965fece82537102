/*
 * Checks how the projection store turns the tool calls of a conversation into figures: at once
 * from what the messages hold, and afterwards from what a reader returns. The tests pass messages
 * to rebuildConversation, with a fake reader or none, and look at the outcome through figureOf$. A
 * rebuild whose references equal those of the last one returns early, so a test that wants new
 * reads from the same store has to pass different outputs.
 */
import { expect, test, vi } from "vitest";
import { observe } from "#/base/cell";
import { countWork } from "#/base/count-work";
import { toLiveMessage } from "./chat-message";
import type { StructuredOutputReader } from "./structured-output";
import { StructuredOutputProjectionStore } from "./structured-output-projection-store";

const contract = "plotly_figure_json_v2";
const figure = (title: string) => ({ version: "1", figure: { data: [], layout: { title } } });
const messageWith = (output: unknown) => [
  toLiveMessage({
    id: "r",
    role: "assistant",
    parts: [{ kind: "tool-call", id: "1", toolName: "structured_output", status: "complete", output }],
  }),
];
/**
 * Gives the store id without which no reader is asked, and ties output "o" to figure "f". The
 * entry has no payload, so it can't supply the figure itself.
 */
const historyRecord = {
  structuredOutputStoreId: "s",
  structuredOutputs: [{ outputId: "o", contract, figureId: "f" }],
};

test("a figure shows as the tool call holds it, and then as it was changed since", async () => {
  // Its outputId differs from the observed "o". The store files an answer under the output of the
  // call, and its version under the payload's figureId "f".
  const stored = {
    outputId: "o2",
    contract,
    payload: { mode: "full", figureId: "f", spec: figure("changed") },
  };
  const reader = {
    getStructuredOutput: vi.fn(),
    getStructuredOutputByFigureId: vi.fn(async () => stored),
  } as unknown as StructuredOutputReader;
  const store = new StructuredOutputProjectionStore(() => reader);
  const titles: unknown[] = [];
  const stop = observe(store.figureOf$("c", "o"), (latest) =>
    titles.push(typeof latest === "object" ? latest.figure.layout.title : latest),
  );

  const inline = messageWith({ outputId: "o", contract, payload: JSON.stringify(figure("first")) });
  // The second call finds the references that the first one set before it began to wait, and
  // returns without asking.
  await Promise.all([
    store.rebuildConversation("c", inline, historyRecord),
    store.rebuildConversation("c", inline, historyRecord),
  ]);
  // Nothing before the rebuild, then the figure in the call, then the reader's answer, which
  // replaces it as both belong to "f".
  expect(titles).toEqual([undefined, "first", "changed"]);
  expect(reader.getStructuredOutputByFigureId).toHaveBeenCalledExactlyOnceWith("s", "f");

  await store.rebuildConversation("c", [], historyRecord);
  expect(titles.at(-1)).toBeUndefined();
  stop();
});

test("an output that is only referred to is read from the service, if it is the one", async () => {
  const read = vi.fn(async (_: string, outputId: string) => ({
    outputId,
    contract,
    figureId: "f",
    payload: figure("stored"),
  }));
  const reader = {
    getStructuredOutput: read,
    // Without a newest version the store falls back to getStructuredOutput, with the output's own
    // id.
    getStructuredOutputByFigureId: async () => null,
  } as unknown as StructuredOutputReader;
  const store = new StructuredOutputProjectionStore(() => reader);
  await store.rebuildConversation("c", messageWith({ outputId: "o", contract }), historyRecord);
  expect(store.figureOf$("c", "o").peek()).toEqual(figure("stored"));

  // The answer names "another" where "p" was asked for, so it is dropped, and "p" has no other
  // source.
  read.mockResolvedValue({ outputId: "another", contract, figureId: "f", payload: figure("wrong") });
  await store.rebuildConversation(
    "c",
    messageWith({ outputId: "p", contract, figureId: "f" }),
    historyRecord,
  );
  expect(store.figureOf$("c", "p").peek()).toBe("missing");
});

/**
 * Holds the figure whole, with the figureId in its payload: outputs that share it are versions of
 * one figure.
 */
const version = (outputId: string, title: string, figureId = "f") =>
  messageWith({ outputId, contract, payload: { mode: "full", figureId, spec: figure(title) } });

test("outputs that are versions of one figure all show the newest", async () => {
  const store = new StructuredOutputProjectionStore(() => undefined);
  // Both are filed under "f" in the order of the messages, so "new" overwrites "old".
  await store.rebuildConversation("c", [...version("o", "old"), ...version("p", "new")], historyRecord);
  for (const outputId of ["o", "p"]) {
    expect(store.figureOf$("c", outputId).peek()).toEqual(figure("new"));
  }
});

test("no figure waits for another, and the versions of one are asked for once", async () => {
  const answers: (() => void)[] = [];
  const ask = vi.fn(
    (_storeId: string, figureId: string) =>
      new Promise((resolve, reject) => {
        answers.push(() => (figureId === "g" ? reject(new Error("No connection")) : resolve(null)));
      }),
  );
  const reader = { getStructuredOutputByFigureId: ask } as unknown as StructuredOutputReader;
  const store = new StructuredOutputProjectionStore(() => reader);
  vi.spyOn(console, "warn").mockReturnValueOnce();
  vi.spyOn(console, "error").mockReturnValueOnce();
  const messages = [...version("o", "old"), ...version("q", "other", "g"), ...version("p", "new")];
  const rebuilt = store.rebuildConversation("c", messages, historyRecord);
  // Checked before any answer: three outputs make two questions, as "o" and "p" share the one for
  // "f".
  expect(ask.mock.calls).toEqual([
    ["s", "f"],
    ["s", "g"],
  ]);
  for (const answer of answers) answer();
  await rebuilt;
  const shown = ["o", "p", "q"].map((outputId) => store.figureOf$("c", outputId).peek());
  // Neither the null for "f" nor the failure for "g" takes away what the calls hold.
  expect(shown).toEqual([figure("new"), figure("new"), figure("other")]);
});

test("of many figures a few are asked for at once, and no more when there is a newer list", async () => {
  const answers: (() => void)[] = [];
  const ask = vi.fn(() => new Promise<null>((resolve) => answers.push(() => resolve(null))));
  const reader = { getStructuredOutputByFigureId: ask } as unknown as StructuredOutputReader;
  const store = new StructuredOutputProjectionStore(() => reader);
  const messages = Array.from({ length: 9 }, (_, index) => version(`o${index}`, "", `f${index}`)).flat();
  const rebuilt = store.rebuildConversation("c", messages, historyRecord);
  expect(ask).toHaveBeenCalledTimes(4);
  // The empty list changes the references, so the five reads still in the queue yield null without
  // reaching the reader.
  await store.rebuildConversation("c", [], historyRecord);
  for (const answer of answers) answer();
  await rebuilt;
  expect(ask).toHaveBeenCalledTimes(4);
});

test("thousands of figures find what the history tells of them in a moment", async () => {
  const store = new StructuredOutputProjectionStore(() => undefined);
  // Searching the whole history for each output could take 10,000 × 10,000 comparisons; the store
  // looks them up in groups made once per record.
  const outputs = Array.from({ length: 10_000 }, (_, index) => ({ outputId: `${index}`, contract }));
  const messages = outputs.flatMap(messageWith);
  const workedMs = countWork();
  await store.rebuildConversation("c", messages, { structuredOutputs: outputs });
  expect(workedMs()).toBeLessThan(1500);
  expect(store.figureOf$("c", "9999").peek()).toBe("missing");
});
