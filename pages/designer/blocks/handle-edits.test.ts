/*
 * Tests that handles get defined at the other end when they are dragged there or when a new node
 * is added at a loose wire. Both tests work on one subflow with a value node v, a script node s
 * and a condition c, and look at the resulting definitions and edges.
 */
import { afterEach, expect, test } from "vitest";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import { toCanvasHandleId, toCanvasNodeId } from "#/pages/designer/core/canvas-ids";
import { connectNewNode } from "#/pages/designer/core/edits/connect-new-node";
import { dropHandle } from "#/pages/designer/core/edits/drop-handle";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { createDesignerSections } from "./designer-sections";

let close: (() => unknown)[] = [];
afterEach(async () => {
  for (const end of close.toReversed()) await end();
  close = [];
});

/**
 * The flow has the input water, v gives cup, s takes the number in with the value 5, and c has the
 * case yes. No node is connected yet, so the edges that a test finds are those it made.
 */
async function open() {
  const {
    project,
    packageMeta,
    open: openDesigner,
  } = await openTestDesigners(
    {
      "subflows/pot/subflow.zv.yaml": `inputs_def: [{handle: water, json_schema: {type: string}}]
nodes:
  - {node_id: v, values: [{handle: cup, json_schema: {type: string}, value: big}]}
  - {node_id: s, task: {executor: {name: python, options: {entry: a.py}}, inputs_def: [{handle: in, json_schema: {type: number}, value: 5}]}}
  - {node_id: c, inputs_def: [{handle: in, json_schema: {type: string}}], conditions: {cases: [{handle: yes}]}}`,
    },
    { createSections: createDesignerSections },
  );
  const designer = openDesigner(packageMeta.subflowBlocks.byName.peek("pot"));
  close = [project.close, () => designer.dispose()];
  // Reads the definitions from the node's meta rather than from a section, so it shows what the
  // model holds.
  const inputsOf = (id: string) => designer.nodes.peek(id)!.meta.$.allInputHandleDefs.peek();
  return { designer, inputsOf, edges: () => [...designer.edges.$.peek().keys()] };
}

test("a handle that is dragged to another node is defined there, and connected from output to input", async () => {
  const { designer, inputsOf, edges } = await open();
  // Dropping on the inputs of s, at the end of the list unless atStart is given.
  const script = { place: { nodeId: "s" }, section: "inputs" } as const;
  expect(dropHandle(designer, { place: { nodeId: "v" }, side: "right", handle: "cup" }, script)).toBe(true);
  expect(
    dropHandle(
      designer,
      { place: { nodeId: "c" }, side: "right", handle: "yes" },
      { ...script, atStart: true },
    ),
  ).toBe(true);
  // v has no output named gone, so nothing is dropped and the list below keeps its three handles.
  expect(dropHandle(designer, { place: { nodeId: "v" }, side: "right", handle: "gone" }, script)).toBe(false);
  // yes was dropped at the start and stands before in; cup went to the end. Both bring their type
  // along.
  expect(inputsOf("s")!.map(({ handle, json_schema }) => [handle, json_schema!.type])).toEqual([
    ["yes", "string"],
    ["in", "number"],
    ["cup", "string"],
  ]);
  // Here the drag begins at an input and ends at the flow's own input. The edge still runs from
  // the flow to s, as the direction depends on the sides and not on the drag.
  const end = { place: { end: "input" }, section: "subflowInput" } as const;
  expect(dropHandle(designer, { place: { nodeId: "s" }, side: "left", handle: "in" }, end)).toBe(true);
  expect(edges().toSorted()).toEqual([
    "flow(in) → node(s:in)",
    "node(c:yes) → node(s:yes)",
    "node(v:cup) → node(s:cup)",
  ]);
});

// Each half adds a node first and then connects it, once from the side of an input and once from
// that of an output.
test("what is added where a wire was let go takes the type from the other end, and a value what was set there", async () => {
  const { designer, inputsOf, edges } = await open();
  const place = { x: 0, y: 0 };
  const toInput = { target: toCanvasNodeId("s"), targetHandle: toCanvasHandleId("in") };
  const value = (await addNode(designer, { type: "value" }, place))!;
  connectNewNode(designer, value, toInput);
  // The new value takes the name in, the type number and the 5 that was set on s, so s still gets
  // the same value through the link.
  expect(designer.nodes.peek(value)!.meta.manifest.toJSON().values).toEqual([
    { handle: "in", json_schema: { type: "number" }, value: 5 },
  ]);
  // The wire starts at the output cup of v, so the script gets an input of that name with the type
  // string.
  const fromOutput = { source: toCanvasNodeId("v"), sourceHandle: toCanvasHandleId("cup") };
  const script = (await addNode(designer, { type: "scriptlet", data: "python" }, place))!;
  connectNewNode(designer, script, fromOutput, "cup");
  expect(inputsOf(script)).toMatchObject([{ handle: "cup", json_schema: { type: "string" } }]);
  // Sorted on both sides, because the id of the added nodes decides the order.
  expect(edges().toSorted()).toEqual(
    [`node(${value}:in) → node(s:in)`, `node(v:cup) → node(${script}:cup)`].toSorted(),
  );
});
