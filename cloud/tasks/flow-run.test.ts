/*
 * Runs small flows, written as YAML, through FlowRun and compares their outputs or the reason of
 * their failure. A map from path to text takes the place of a saved project, and blocks of
 * packages come from the catalogue. All rows share one FlowRun, which works because runBlock sets
 * its depth back to zero, even after a row that failed halfway.
 */
import { expect, test } from "vitest";
import { findPackage } from "../packages/catalogue";
import { FlowRun } from "./flow-run";

/**
 * Each key becomes the folder name of its flow below, so it must match the "self::" references in
 * the texts and the names in the test rows.
 */
const subflows = {
  // A value, a condition with two ways, and a block of a package.
  greet: `
inputs_def: [{handle: name, value: Ann}]
nodes:
  - {node_id: words, values: [{handle: long, value: Good morning}, {handle: short, value: Hi}]}
  - node_id: isLong
    inputs_from: [{handle: who, from_flow: [{input_handle: name}]}]
    conditions:
      cases:
        - {handle: none, expressions: [{input_handle: who, operator: "is null"}, {input_handle: who, operator: "==", value: Zoe}]}
        - {handle: long, logical: AND, expressions: [{input_handle: who, operator: "starts with", value: A}, {input_handle: who, operator: "!=", value: Al}]}
      default: {handle: short}
  - {node_id: l, task: "array::join", inputs_from: [{handle: items, from_node: [{node_id: isLong, output_handle: long}]}, {handle: separator, value: "!"}]}
  - {node_id: s, task: "array::split", inputs_from: [{handle: text, from_node: [{node_id: isLong, output_handle: short}]}, {handle: separator, value: "l"}]}
outputs_from:
  - {handle: word, from_node: [{node_id: words, output_handle: long}]}
  - {handle: long, from_node: [{node_id: l, output_handle: text}]}
  - {handle: count, from_node: [{node_id: s, output_handle: count}]}
`,
  // A condition whose second input was linked first.
  sort: `
inputs_def: [{handle: size}]
nodes:
  - node_id: bySize
    inputs_def: [{handle: word}, {handle: size}]
    inputs_from: [{handle: size, from_flow: [{input_handle: size}]}, {handle: word, value: tea}]
    conditions:
      cases: [{handle: small, expressions: [{input_handle: size, operator: "<=", value: 5}]}]
      default: {handle: other}
outputs_from:
  - {handle: small, from_node: [{node_id: bySize, output_handle: small}]}
  - {handle: other, from_node: [{node_id: bySize, output_handle: other}]}
`,
  // A block of the project with a slot that this one fills.
  outer: `
nodes:
  - {node_id: each, subflow: "self::twice", slots: [{slot_node_id: step, slotflow: "self::shout", inputs_from: [{handle: mark, value: "!"}]}], inputs_from: [{handle: text, value: tea}]}
outputs_from: [{handle: out, from_node: [{node_id: each, output_handle: out}]}]
`,
  twice: `
nodes:
  - {node_id: step, slot: {}, inputs_from: [{handle: text, from_flow: [{input_handle: text}]}]}
outputs_from: [{handle: out, from_node: [{node_id: step, output_handle: loud}]}]
`,
  endless: `
nodes: [{node_id: again, subflow: "self::endless"}]
outputs_from: [{handle: out, from_node: [{node_id: again, output_handle: out}]}]
`,
  circle: `
nodes: [{node_id: a, task: "array::join", inputs_from: [{handle: items, from_node: [{node_id: a, output_handle: text}]}]}]
outputs_from: [{handle: out, from_node: [{node_id: a, output_handle: text}]}]
`,
};
/**
 * Kept apart from the others because slotflows live in a folder of their own. Its script has no
 * input called "all", so that output carries all inputs together: the text from the slot's node
 * and the mark from the flow that fills the slot.
 */
const shout = `
nodes:
  - {node_id: j, task: {outputs_def: [{handle: all}]}, inputs_from: [{handle: text, from_flow: [{input_handle: text}]}, {handle: mark, from_flow: [{input_handle: mark}]}]}
outputs_from: [{handle: loud, from_node: [{node_id: j, output_handle: all}]}]
`;

/**
 * The paths need the "/app/workspace/" prefix that FlowRun puts before each path it reads.
 */
const files = new Map([
  ...Object.entries(subflows).map(
    ([name, text]) => [`/app/workspace/subflows/${name}/subflow.zv.yaml`, text] as const,
  ),
  ["/app/workspace/slotflows/shout/slotflow.zv.yaml", shout],
]);
const run = new FlowRun(files, (packageName, blockName, inputs) => {
  return findPackage(packageName)!.blocks.find(({ name }) => name === blockName)!.run!(inputs);
});

// Ann starts with A and isn't Al, so "long" gets her name and "count" is absent, since its node
// waits for "short". Al falls to the default, and splitting "Al" at "l" makes 2 pieces. Zoe takes
// "none", to which nothing is linked. In "sort" the size only decides: the output is "tea", the
// first input that the node declares, though it was linked second.
test.each([
  ["greet", {}, { word: "Good morning", long: "Ann" }],
  ["greet", { name: "Al" }, { word: "Good morning", count: 2 }],
  ["greet", { name: "Zoe" }, { word: "Good morning" }],
  ["sort", { size: 5 }, { small: "tea" }],
  ["sort", { size: null }, { other: "tea" }],
  ["outer", {}, { out: { text: "tea", mark: "!" } }],
])("%s with %j gives %j", (name, inputs, outputs) => {
  expect(run.runBlock(name, inputs)).toEqual(outputs);
});

// The first exceeds the depth limit, the second asks for its own output while it is still running,
// and the third has neither a task file nor a subflow file. The reasons are parts of the messages.
test.each([
  ["endless", "uses itself"],
  ["circle", "waits for itself"],
  ["missing", "no block"],
])("%s fails with a reason", (name, reason) => {
  expect(() => run.runBlock(name, {})).toThrow(reason);
});
