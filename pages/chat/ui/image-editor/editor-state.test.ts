/*
 * Runs lists of events through the reducer, starting from one opened state with two pictures, and
 * checks what is kept and what is dropped on the way. The tests can share that state because the
 * reducer copies what it changes.
 */
import { expect, test } from "vitest";
import { type EditorEvent, openEditor, reduceEditor, shownTurns } from "./editor-state";

const [lake, hills, shore] = ["lake", "hills", "shore"].map((name) => ({
  url: `https://a.test/${name}.png`,
}));
const opened = openEditor({ pictures: [lake!, hills!], index: 0 });
/**
 * Array.reduce also hands over an index and the array, which reduceEditor ignores.
 */
const after = (...events: EditorEvent[]) => events.reduce(reduceEditor, opened);
const point = { x: 0.2, y: 0.1 };

test("another picture begins untouched, and keeps what was written", () => {
  const touched = after(
    { type: "write", prompt: "More stars" },
    { type: "turn", quarters: -1 },
    { type: "choose-tool", tool: "erase" },
    { type: "begin-stroke", point },
    { type: "choose-ratio", ratio: "1:1" },
  );
  const other = reduceEditor(touched, { type: "show", index: 1 });
  expect(other).toMatchObject({ ...opened, index: 1, prompt: "More stars", turns: expect.anything() });
  // One turn to the left from 0 is counted as 3. Turns are kept by picture and not among the
  // touches, so the first picture still has its 3 when it is shown again.
  expect([0, 1].map((index) => shownTurns(reduceEditor(other, { type: "show", index })))).toEqual([3, 0]);
});

test("a stroke that was taken back returns, unless another one has been drawn since", () => {
  const stroke: EditorEvent = { type: "begin-stroke", point };
  // The first stroke has 2 points, its beginning and the drawn one. Undo takes back the second
  // stroke, which has 1.
  const undone = after(stroke, { type: "draw", points: [point] }, stroke, { type: "undo" });
  expect(undone.strokes.map(({ points }) => points.length)).toEqual([2]);
  expect(reduceEditor(undone, { type: "redo" }).strokes).toHaveLength(2);
  expect(reduceEditor(undone, stroke).undone).toEqual([]);
});

test.each([
  ["one picture more", [shore!], [lake, hills, shore], 2],
  ["a picture that is there", [hills!], [lake, hills], 1],
  ["nothing", [], [lake, hills], 0],
])("an answer brings %s", (_, pictures, all, index) => {
  const sent = after({ type: "sent", userMessageId: "1" });
  // An answer to a message that isn't awaited gives back the very same state object.
  expect(reduceEditor(sent, { type: "answered", userMessageId: "0", pictures })).toBe(sent);
  const answered = reduceEditor(sent, { type: "answered", userMessageId: "1", pictures });
  expect(answered).toMatchObject({ pictures: all, index });
  expect(answered.awaited).toBeUndefined();
});

test.each([
  ["a picture that it has", [hills!], { pictures: [lake, hills], index: 1 }, "1"],
  ["another one", [shore!, lake!], { pictures: [shore, lake], index: 1 }, undefined],
])("the open editor is asked for %s", (_, pictures, expected, awaited) => {
  const sent = after({ type: "sent", userMessageId: "1" });
  // Hills is known, so the state goes on and still awaits message 1. Shore isn't, so the editor
  // starts anew and awaits nothing.
  const open = reduceEditor(sent, { type: "open", pictures, index: pictures.length - 1 });
  expect(open).toMatchObject(expected);
  expect(open.awaited).toBe(awaited);
});

test("of thousands of pictures the editor has those around the one that is edited", () => {
  const pictures = Array.from({ length: 5000 }, (_, index) => ({ url: `https://a.test/${index}.png` }));
  // Index 0 keeps pictures 0 to 99, 2500 keeps 2450 to 2549, and 4999 keeps 4900 to 4999, as the
  // part never reaches past either end.
  for (const index of [0, 2500, 4999]) {
    const open = openEditor({ pictures, index });
    expect(open.pictures).toHaveLength(100);
    expect(open.pictures[open.index]).toBe(pictures[index]);
  }
  const sent = after({ type: "sent", userMessageId: "1" });
  const answered = reduceEditor(sent, { type: "answered", userMessageId: "1", pictures });
  // The last 100 pictures of the answer join the two that were there.
  expect(answered.pictures).toHaveLength(102);
  expect(answered.pictures[answered.index]).toBe(pictures.at(-1));
});
