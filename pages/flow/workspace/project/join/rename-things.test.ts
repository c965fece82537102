/*
 * Runs each rename against a small project held in memory, a map from paths to texts, and checks
 * which lines come out different. A row of the table gives the rename, the former and the new
 * name, and the changed lines in the order of the files. Paths count as lines too, so a moved file
 * shows up like an edited one.
 */
import { expect, test } from "vitest";
import type { NamedManifestType } from "../../../model/identifiers";
import { renameManifests, renameNodes, renameScripts, renameTexts } from "./rename-things";

const root = "/app/workspace";
const flow = `${root}/flows/tea/flow.zv.yaml`;
const subflow = `${root}/subflows/cup/subflow.zv.yaml`;
/**
 * Near misses stand among the real mentions: the handle `+value#1` is no node id,
 * `self::+slotflow#10` only begins like `+slotflow#1`, and `cups::cup` is a block of another
 * package. They must come through every row unchanged.
 */
const files = {
  [`${root}/package.zv.yaml`]: "ui:\n  blocks: [cup, tea]   # first\n",
  [flow]: `nodes:
  - node_id: +value#1   # first
    title: 'Value #1'
    description: "%hello%"
    values:
      - handle: x
        value: "%hello%"
  - node_id: pour
    subflow: self::cup
    slots: [{slot_node_id: +slot#1, slotflow: self::+slotflow#1}]
    inputs_from:
      - handle: +value#1
        from_node: [{node_id: +value#1, output_handle: x}]
  - node_id: run
    task: {executor: {name: python, options: {entry: scriptlets/+scriptlet#1.py}}}
  - node_id: other
    subflow: cups::cup
    slots: [{slot_node_id: +slot#1, slotflow: self::+slotflow#10}]
`,
  [`${root}/flows/tea/.flow.ui.zv.json`]: JSON.stringify(
    { nodes: { "+value#1": { rfNode: {} }, run: {} }, commentNodes: { c: { content: "%hello%" } } },
    undefined,
    2,
  ),
  [`${root}/flows/tea/scriptlets/+scriptlet#1.py`]: "a",
  [subflow]: "nodes:\n- node_id: +slot#1\n  slot: {}\nforward_previews:\n- +slot#1\n",
  [`${root}/slotflows/+slotflow#1/slotflow.zv.yaml`]: "nodes: []\n",
  [`${root}/zv-locales/en.json`]: '{\n  "hello": "Hello"\n}\n',
};

type Rename = (texts: Map<string, string>, names: Map<string, string>) => void;
const folders =
  (type: NamedManifestType): Rename =>
  (texts, names) =>
    renameManifests(texts, type, names);
const nodes =
  (path: string): Rename =>
  (texts, names) =>
    renameNodes(texts, path, names);
const scripts: Rename = (texts, names) => renameScripts(texts, flow, names);

test.each<[string, Rename, string, string, readonly string[]]>([
  [
    "a node",
    nodes(flow),
    "+value#1",
    "+value#2",
    [
      "- node_id: +value#2   # first",
      "title: 'Value #2'",
      "from_node: [{node_id: +value#2, output_handle: x}]",
      '"+value#2": {',
    ],
  ],
  [
    "a slot",
    nodes(subflow),
    "+slot#1",
    "place",
    ["slots: [{slot_node_id: place, slotflow: self::+slotflow#1}]", "- node_id: place", "- place"],
  ],
  [
    "a block",
    folders("subflow"),
    "cup",
    "mug",
    ["blocks: [mug, tea]   # first", "subflow: self::mug", `${root}/subflows/mug/subflow.zv.yaml`],
  ],
  [
    "a slotflow",
    folders("slotflow"),
    "+slotflow#1",
    "+slotflow#2",
    [
      "slots: [{slot_node_id: +slot#1, slotflow: self::+slotflow#2}]",
      `${root}/slotflows/+slotflow#2/slotflow.zv.yaml`,
    ],
  ],
  [
    "a script",
    scripts,
    `${root}/flows/tea/scriptlets/+scriptlet#1.py`,
    `${root}/flows/tea/scriptlets/+scriptlet#2.py`,
    [
      "task: {executor: {name: python, options: {entry: scriptlets/+scriptlet#2.py}}}",
      `${root}/flows/tea/scriptlets/+scriptlet#2.py`,
    ],
  ],
  [
    "a text",
    renameTexts,
    "hello",
    "hello2",
    ['description: "%hello2%"', '"content": "%hello2%"', '"hello2": "Hello"'],
  ],
])(
  "all that speaks of %s follows it to its new name, and nothing else changes",
  (_, rename, from, to, changed) => {
    // Renames change the map in place, so each row gets its own.
    const texts = new Map(Object.entries(files));
    rename(texts, new Map([[from, to]]));
    const lines = (all: Iterable<readonly [string, string]>) =>
      Array.from(all).flatMap(([path, text]) => [path, ...text.split("\n")]);
    const former = lines(Object.entries(files));
    // Lines are compared by index, which works only while a rename keeps the order of the files
    // and the number of lines. The JSON above is indented by two spaces for the same reason: a
    // rewritten file is spelled that way.
    const found = lines(texts).filter((line, index) => line !== former[index]);
    expect(found.map((line) => line.trim())).toEqual(changed);
  },
);

test("a file of lists that nest without end stays as it is", () => {
  // At most 100 levels are taken apart one by one. What is left is parsed in one piece, and a
  // failure there gives the text back as it was.
  const text = `nodes:\n  - ${"- ".repeat(10_000)}"%hello%"\n`;
  const texts = new Map([[flow, text]]);
  renameTexts(texts, new Map([["hello", "hello2"]]));
  expect(texts.get(flow)).toBe(text);
});
