/*
 * Checks which links change, and which stay, when handles, nodes and whole groups of nodes are
 * edited. The tests open the package written below, edit it through its live objects, and turn the
 * manifests into strings such as "main: a.in < v.in" to compare them with those from before. The
 * open package sits in one variable that the helpers and the edits read only when they are called,
 * so opening comes first.
 */
import { afterEach, expect, test } from "vitest";
import { connect, disconnectAll } from "../links";
import { removeHandleLinks, renameHandleLinks } from "./handle-rename";
import type { PackageMeta } from "./package-meta";
import { planSubflowConversion } from "./subflow-conversion";
import { openTestPackage } from "./test-package";

// A task block with a slot, a subflow that uses itself, a flow over both, and a slotflow for the slot.
const files = {
  "tasks/double/task.zv.yaml": `
inputs_def: [{handle: in}]
outputs_def: [{handle: out}, {handle: in}]
slot_nodes:
  - node_id: each
    slot: {inputs_def: [{handle: item}], outputs_def: [{handle: done}]}
`,
  "subflows/loop/subflow.zv.yaml": `
inputs_def: [{handle: in}]
outputs_def: [{handle: out}]
outputs_from:
  - {handle: out, from_node: [{node_id: a, output_handle: out}], from_flow: [{input_handle: in}]}
nodes:
  - {node_id: a, task: self::double, inputs_from: [{handle: in, from_flow: [{input_handle: in}]}]}
  - {node_id: again, subflow: self::loop, inputs_from: [{handle: in, from_node: [{node_id: a, output_handle: in}]}]}
`,
  "flows/main/flow.zv.yaml": `
nodes:
  - {node_id: v, values: [{handle: in, value: 1}]}
  - node_id: a
    task: self::double
    inputs_from: [{handle: in, from_node: [{node_id: v, output_handle: in}]}, {handle: gone, from_node: [{node_id: v, output_handle: in}]}]
    slots:
      - slot_node_id: each
        slotflow: self::fill
        inputs_def: [{handle: more}]
        inputs_from: [{handle: more, from_node: [{node_id: v, output_handle: in}]}]
  - {node_id: b, subflow: self::loop, inputs_from: [{handle: in, value: 2, from_node: [{node_id: a, output_handle: out}]}]}
`,
  "slotflows/fill/slotflow.zv.yaml": `
outputs_from: [{handle: done, from_flow: [{input_handle: item}], from_node: [{node_id: a, output_handle: out}]}]
nodes:
  - {node_id: a, task: self::double, inputs_from: [{handle: in, from_flow: [{input_handle: item}, {input_handle: more}]}]}
`,
};

let packageMeta: PackageMeta;
afterEach(() => packageMeta.dispose());

/** All links of the package, as "where: target < source". */
function linksNow(): readonly string[] {
  // Gives one string per source, not per link: an input fed by two sources yields two, those from
  // the flow first. The values of a source are joined in key order, so {node_id: v, output_handle:
  // in} reads "v.in" and {input_handle: item} just "item". A link that has only a value yields
  // none.
  const linksOf = (links: unknown, target: string) =>
    ((links ?? []) as readonly { handle: string; from_flow?: object[]; from_node?: object[] }[]).flatMap(
      (link) =>
        [...(link.from_flow ?? []), ...(link.from_node ?? [])].map(
          (source) => `${target}${link.handle} < ${Object.values(source).join(".")}`,
        ),
    );
  return packageMeta.flowLikes().flatMap((flow) => {
    // Taken from what would be written to the file, so links to handles that no block declares
    // count too, such as "a.gone" in main.
    const { outputs_from, nodes = [] } = flow.manifest.toJSON() as never as {
      outputs_from?: unknown;
      nodes?: readonly {
        node_id: string;
        inputs_from?: unknown;
        slots?: { slot_node_id: string; inputs_from?: unknown }[];
      }[];
    };
    return [
      ...nodes.flatMap((node) => [
        ...linksOf(node.inputs_from, `${flow.manifestName}: ${node.node_id}.`),
        ...(node.slots ?? []).flatMap((slot) =>
          linksOf(slot.inputs_from, `${flow.manifestName}: ${node.node_id}/${slot.slot_node_id}.`),
        ),
      ]),
      ...linksOf(outputs_from, `${flow.manifestName}: `),
    ];
  });
}

const flowOf = (name: string) => packageMeta.flowLikes().find((flow) => flow.manifestName === name)!;
/**
 * Goes from a node to the block that it names: node a of main leads to the task block double, node
 * b to the subflow loop.
 */
const blockOf = (flow: string, node: string) => flowOf(flow).nodes.get(node)!.$.blockMeta.value!;

/** Each edit, with the links that it takes away ("-") and adds ("+"). */
const edits: Record<string, readonly [edit: () => void, ...changes: string[]]> = {
  "connect to a free input": [
    () =>
      connect(
        flowOf("main").manifest,
        { nodeId: "a", handle: "new" },
        { node_id: "b", output_handle: "out" },
      ),
    "+main: a.new < b.out",
  ],
  "connect what is connected": [
    () =>
      connect(flowOf("main").manifest, { nodeId: "a", handle: "in" }, { node_id: "v", output_handle: "in" }),
  ],
  "connect an input of the flow to an output": [
    () => connect(flowOf("fill").manifest, { handle: "done" }, { input_handle: "more" }),
    "+fill: done < more",
  ],
  "disconnect a slot": [
    () =>
      disconnectAll(flowOf("main").manifest, [
        {
          target: { nodeId: "a", slotNodeId: "each", handle: "more" },
          source: { node_id: "v", output_handle: "in" },
        },
      ]),
    "-main: a/each.more < v.in",
  ],
  "rename a node": [
    () => flowOf("main").renameNode("v", "w"),
    "-main: a.in < v.in",
    "+main: a.in < w.in",
    "-main: a.gone < v.in",
    "+main: a.gone < w.in",
    "-main: a/each.more < v.in",
    "+main: a/each.more < w.in",
  ],
  "remove a node": [
    () => flowOf("loop").removeNodes(["a"]),
    "-loop: a.in < in",
    "-loop: again.in < a.in",
    "-loop: out < a.out",
  ],
  "rename an input of a task block, whose slot has one of the same name": [
    () => {
      // The slot gets an input "in" beside the one of the block. Its link is made before the
      // renaming, hence the "+" for it below, and has to keep its name.
      const slotInput = { nodeId: "a", slotNodeId: "each", handle: "in" };
      connect(flowOf("main").manifest, slotInput, { node_id: "v", output_handle: "in" });
      // Main, loop and fill each have a node a that runs double, so the links of all three change.
      // In fill that input has two sources, which makes two pairs of changes.
      renameHandleLinks(packageMeta, blockOf("main", "a"), "input", "in", "x");
    },
    "+main: a/each.in < v.in",
    "-main: a.in < v.in",
    "+main: a.x < v.in",
    "-loop: a.in < in",
    "+loop: a.x < in",
    "-fill: a.in < item",
    "+fill: a.x < item",
    "-fill: a.in < more",
    "+fill: a.x < more",
  ],
  "rename an output of a task block that has an input of the same name": [
    () => renameHandleLinks(packageMeta, blockOf("main", "a"), "output", "in", "x"),
    "-loop: again.in < a.in",
    "+loop: again.in < a.x",
  ],
  "rename an input of a subflow that uses itself": [
    () => renameHandleLinks(packageMeta, blockOf("main", "b"), "input", "in", "x"),
    "-loop: a.in < in",
    "+loop: a.in < x",
    "-loop: again.in < a.in",
    "+loop: again.x < a.in",
    "-loop: out < in",
    "+loop: out < x",
    "-main: b.in < a.out",
    "+main: b.x < a.out",
  ],
  "rename an input of a slot": [
    () => {
      const double = packageMeta.taskBlocks.byName.get("double")!;
      // The slot's handles belong to the node each inside double. Its input "item" is read in
      // fill, the slotflow that fills it, as an input of the flow, so sources change there and no
      // targets do.
      renameHandleLinks(packageMeta, double.nodes.get("each")!.$.blockMeta.value!, "input", "item", "x");
    },
    "-fill: a.in < item",
    "+fill: a.in < x",
    "-fill: done < item",
    "+fill: done < x",
  ],
  "take an output of a task block away": [
    () => removeHandleLinks(packageMeta, blockOf("main", "a"), "output", "out"),
    "-loop: out < a.out",
    "-main: b.in < a.out",
    "-fill: done < a.out",
  ],
  "take an input of a slot away": [
    () => {
      const double = packageMeta.taskBlocks.byName.get("double")!;
      // Only the source goes, not the link around it: in fill, a.in is still fed by "more", and
      // done by a.out.
      removeHandleLinks(packageMeta, double.nodes.get("each")!.$.blockMeta.value!, "input", "item");
    },
    "-fill: a.in < item",
    "-fill: done < item",
  ],
  "rename an input that a node has added to its slotflow": [
    () => renameHandleLinks(packageMeta, packageMeta.slotflows.byName.get("fill")!, "input", "more", "x"),
    "-fill: a.in < more",
    "+fill: a.in < x",
    "-main: a/each.more < v.in",
    "+main: a/each.x < v.in",
  ],
};

test.each(Object.entries(edits))("%s", async (_, [edit, ...changes]) => {
  ({ packageMeta } = await openTestPackage(files));
  const before = linksNow();
  edit();
  const after = linksNow();
  const gone = before.filter((link) => !after.includes(link)).map((link) => `-${link}`);
  // A link also counts as new when the same string stands earlier in the list. If connecting a.in
  // to v.in again wrote a second source, both strings would be in the earlier list, and only this
  // check would report the double.
  const isNew = (link: string, index: number) => !before.includes(link) || after.indexOf(link) < index;
  const come = after.filter(isNew).map((link) => `+${link}`);
  expect([...gone, ...come].toSorted()).toEqual(changes.toSorted());
});

test("a subflow shows the previews of its nodes under their new ids, and of those alone that are left", async () => {
  ({ packageMeta } = await openTestPackage(files));
  const loop = packageMeta.subflowBlocks.byName.get("loop")!;
  // Starts as a and again; the renaming makes it b and again, the removal leaves b.
  loop.manifest.$$.forward_previews.set(["a", "again"]);
  loop.renameNode("a", "b");
  loop.removeNodes(["again"]);
  expect(loop.manifest.toJSON().forward_previews).toEqual(["b"]);
});

test("nodes become a subflow, and every link that was cut goes through an end of its own", async () => {
  ({ packageMeta } = await openTestPackage(files));
  const main = flowOf("main");
  const { text, replaceNodes } = planSubflowConversion(main, ["a"], ["a", "v"]);
  packageMeta.subflowBlocks.add("/app/subflows/part/subflow.zv.yaml", text);
  // Taken once part is in the store but before main changes. Main's links are left out, so the
  // comparison below shows all that main has afterwards, and of the others only what has changed.
  const before = linksNow().filter((link) => !link.startsWith("main"));
  replaceNodes("self::part");
  // Node a had two working inputs from v.in, its own and the slot's, and they get two separate
  // ends, "in" and "input". The link to "gone", which double doesn't declare, gets none. The
  // output end may be called "in" as well, since inputs and outputs are named apart.
  expect(linksNow().filter((link) => !before.includes(link))).toEqual([
    "main: b.in < part#1.in",
    "main: part#1.in < v.in",
    "main: part#1.input < v.in",
  ]);
  const part = packageMeta.subflowBlocks.byName.get("part")!;
  // Of the two ids given to the plan only a has moved; v stays in main and can't be previewed from
  // here.
  expect(part.manifest.$.forward_previews.value).toEqual(["a"]);
  expect(before.filter((link) => link.startsWith("part"))).toEqual([
    "part: a.in < in",
    "part: a/each.more < input",
    "part: in < a.out",
  ]);
});
