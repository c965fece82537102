/*
 * Runs hasArrived over a table of saves that got no answer. Each row gives what was sent, what the
 * cloud has now, how many saves it has taken since, and the verdict. What the cloud has now is
 * written as a difference from the shared `before`, where null takes a file away. The helpers
 * build flows, layouts and scripts whose values are telling in some places and ordinary in others,
 * since that decides how much a match is worth.
 */
import { expect, test } from "vitest";
import { hasArrived } from "./has-arrived";

const flow = (title: string, ...nodes: string[]) => `title: ${title}\nnodes:\n${nodes.join("")}`;
/**
 * The usual title contains "#", so it never counts as telling; the value has to do that.
 */
const node = (id: string, value: string, title = "Value #1") =>
  `  - node_id: ${id}\n    title: "${title}"\n    values: [{handle: out, value: ${value}}]\n`;
/**
 * An x of 613 is telling because its last three digits don't end in 0, whereas 0 says nothing.
 */
const layout = (places: Readonly<Record<string, number>>) => {
  const nodes = Object.entries(places).map(([id, x]) => [id, { rfNode: { position: { x, y: 0 } } }]);
  return JSON.stringify({ nodes: Object.fromEntries(nodes) });
};
/**
 * All scripts share these two lines. A new script is there only when all its lines are, so a
 * common beginning proves nothing.
 */
const script = (...lines: string[]) =>
  ["import typing", "async def main(params, context):", ...lines].join("\n");

type Files = Readonly<Record<string, string | null>>;
const pot = flow("Pot of tea", node("a", "small cup"), node("b", "large cup"));
const before = {
  "a.yaml": flow("Tea", node("+value#1", "small cup")),
  "b.py": script("pass"),
  "pot/pot.yaml": pot,
};
/** With a second node, which somebody has added at a place. */
const withLeaves = (title: string, value: string, x: number): Files => ({
  "a.yaml": flow(title, node("+value#1", "small cup"), node("+value#2", value)),
  ".a.ui.zv.json": layout({ "+value#1": 0, "+value#2": x }),
});

// Take the added node: sent with green leaves, found with black ones, it costs 0.5. If it still
// stands at 613, its place is worth 2, and the sum of 1.5 says that the save has arrived. At 587
// the place costs another 0.5, and -1 says that it hasn't.
test.each<[string, sent: Files, now: Files, saves: number | undefined, expected: boolean]>([
  ["all is as it was sent", { "a.yaml": "title: Milk" }, { "a.yaml": "title: Milk" }, 1, true],
  [
    "the only save since was somebody else's",
    { "a.yaml": flow("Milk") },
    { "a.yaml": flow("Milk and rum") },
    1,
    false,
  ],
  ["a service writes JSON in its own way", { "c.json": '{"a":1}' }, { "c.json": '{\n  "a": 1\n}' }, 2, true],
  [
    "others have gone on from there",
    { "a.yaml": flow("Tea with milk", node("+value#1", "small cup")) },
    { "a.yaml": flow("Tea with milk", node("+value#1", "large cup")) },
    2,
    true,
  ],
  [
    "others have gone on from there in Chinese",
    { "a.yaml": flow("总结今天的评论", node("+value#1", "小杯")) },
    { "a.yaml": flow("总结今天的评论", node("+value#1", "大杯")) },
    2,
    true,
  ],
  [
    "a value is as it was before, whatever else is the same",
    { "a.yaml": flow("Milk", node("+value#1", "large cup")) },
    { "a.yaml": flow("Tea", node("+value#1", "large cup")) },
    undefined,
    false,
  ],
  [
    "somebody else has added a node of the same kind",
    withLeaves("Tea", "green leaves", 613),
    withLeaves("Tea", "black leaves", 587),
    3,
    false,
  ],
  [
    "somebody else has changed the node that was added",
    withLeaves("Tea", "green leaves", 613),
    withLeaves("Tea", "black leaves", 613),
    3,
    true,
  ],
  [
    "others have changed most of what came",
    withLeaves("Tea with milk", "green leaves", 613),
    withLeaves("Tea with rum", "black leaves", 613),
    3,
    true,
  ],
  [
    "two windows of one size store the same view",
    { "a.yaml": flow("Milk"), "/.zavik/.storage.json": '{"zoom": 1.25}' },
    { "a.yaml": flow("Rum"), "/.zavik/.storage.json": '{"zoom": 1.25}' },
    2,
    false,
  ],
  [
    "two have renamed a block, whose nodes get the same places in every window",
    {
      "a.yaml": flow("Milk", node("+value#1", "small cup")),
      "pot/pot.yaml": null,
      "can/pot.yaml": pot,
      "can/.pot.ui.zv.json": layout({ a: 613, b: 1063 }),
    },
    {
      "a.yaml": flow("Rum", node("+value#1", "small cup")),
      "pot/pot.yaml": null,
      "jar/pot.yaml": pot,
      "jar/.pot.ui.zv.json": layout({ a: 613, b: 1063 }),
    },
    2,
    false,
  ],
  ["two scripts begin alike", { "c.py": script("    tea()") }, { "c.py": script("    milk()") }, 2, false],
  ["a file has gone", { "b.py": null }, { "a.yaml": flow("Milk"), "b.py": null }, 2, true],
  ["a file is still there", { "b.py": null }, { "a.yaml": flow("Milk") }, 2, false],
])("when %s, it is told whether a save has arrived", (_, sent, now, saves, expected) => {
  const texts = (files: Files) =>
    new Map(Object.entries(files).flatMap(([path, text]) => (text === null ? [] : [[path, text]])));
  // `sent` keeps its nulls, which mean removals, while in `before` and `now` a removed file is
  // just absent. A file that a row doesn't name for `now` is still there as before, as "b.py" is
  // in the last row.
  const save = {
    before: texts(before),
    sent: new Map(Object.entries(sent)),
    now: texts({ ...before, ...now }),
  };
  expect(hasArrived({ ...save, saves })).toBe(expected);
});
