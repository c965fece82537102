/*
 * Opens designers on a small package kept in a string table and checks what the sections of its
 * nodes show and change. A test takes a section from a node, renames, deletes or sets something
 * there, and then reads the manifests, edges or sibling sections, because an edit has to reach the
 * links in other nodes too. Nodes t and t2 use the same block with equal names for the handles
 * they have added, which tells a change to one node from a change to the block. Opened projects
 * and designers are closed after each test.
 */
import { afterEach, expect, test } from "vitest";
import type { ConditionCase } from "#/pages/designer/core/condition-list";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { ConditionSectionStore } from "#/pages/designer/core/sections/condition-section-store";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import type { SlotsSectionStore } from "#/pages/designer/core/sections/slots-section-store";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { createDesignerSections } from "./designer-sections";

/**
 * Both t and t2 run brew, add an input note and an output extra, and fill the slot sip with the
 * same slotflow. So a rename in t shows whether t2 must follow (a name that belongs to the
 * slotflow) or must not (a name that t has added for itself). Node x points to a block that isn't
 * in the package.
 */
const files = {
  "tasks/brew/task.zv.yaml": `executor: {name: python, options: {entry: brew.py}}
inputs_def: [{handle: leaf, json_schema: {type: string}, value: green}, {handle: place, json_schema: {ui:widget: "maps::place"}}]
outputs_def: [{handle: tea}]
additional_inputs: true
additional_outputs: true
slot_nodes: [{node_id: sip, title: Sip, slot: {inputs_def: [{handle: cup}]}}]`,
  "subflows/pot/subflow.zv.yaml": `inputs_def: [{group: Hot, collapsed: true}, {handle: water}]
outputs_def: [{handle: tea}]
outputs_from: [{handle: tea, from_node: [{node_id: make, output_handle: tea}]}]
nodes:
  - node_id: make
    task: self::brew
    inputs_from: [{handle: leaf, from_flow: [{input_handle: water}]}]`,
  "slotflows/+slotflow#1/slotflow.zv.yaml":
    "nodes: [{node_id: a, task: self::brew, inputs_from: [{handle: leaf, from_flow: [{input_handle: sugar}]}]}]",
  "flows/main/flow.zv.yaml": `nodes:
  - {node_id: v, values: [{handle: cup, json_schema: {type: string}}]}
  - {node_id: c, inputs_def: [{handle: in}], conditions: {cases: [{handle: yes, expressions: [{input_handle: in, operator: "=="}]}], default: {handle: no}}}
  - {node_id: s, task: {executor: {name: python, options: {entry: scriptlets/a.py}}, inputs_def: [{handle: in}], outputs_def: [{handle: out}]}}
  - node_id: t
    task: self::brew
    inputs_def: [{handle: note}]
    inputs_from: [{handle: note, value: one}]
    outputs_def: [{handle: extra}]
    slots: [{slot_node_id: sip, slotflow: "self::+slotflow#1", inputs_def: [{handle: sugar}]}]
  - node_id: t2
    task: self::brew
    inputs_def: [{handle: note}]
    inputs_from: [{handle: leaf, from_node: [{node_id: t, output_handle: extra}]}, {handle: note, value: two}]
    outputs_def: [{handle: extra}]
    slots: [{slot_node_id: sip, slotflow: "self::+slotflow#1", inputs_def: [{handle: sugar}], inputs_from: [{handle: sugar, value: 1}]}]
  - {node_id: p, subflow: self::pot}
  - {node_id: x, task: gone::block}`,
};

let close: (() => unknown)[] = [];
afterEach(async () => {
  // Reversed, so that the designer is disposed before the project under it is closed.
  for (const end of close.toReversed()) await end();
  close = [];
});

async function open(subflow?: string) {
  const opened = await openTestDesigners(files, { createSections: createDesignerSections });
  const designer = opened.open(opened.packageMeta.subflowBlocks.byName.peek(subflow ?? ""));
  close = [opened.project.close, () => designer.dispose()];
  return { designer, packageMeta: opened.packageMeta };
}

/**
 * Gives type and role in one string, such as "inputs user"; a section without a role, such as
 * "scriptlet", gives its type alone.
 */
function cardsOf(designer: DesignerStore, id: string) {
  const node = designer.nodes.peek(id)!;
  node.openSections();
  return node.sections$
    .peek()
    .map((section) => [section.type, "role" in section && section.role].filter(Boolean).join(" "));
}

// Tasks and subflows are shared, so their nodes are mere users of the handles, while values,
// conditions and scriptlets live in the flow and are authored there. The extra inputHandle of t
// and t2 goes with brew's input place, which names a ui:widget; pot has no such input. Node x has
// no block and so no sections.
test("each kind of block has its own sections", async () => {
  const { designer } = await open();
  expect(
    Object.fromEntries([...designer.nodes.$.peek().keys()].map((id) => [id, cardsOf(designer, id)])),
  ).toEqual({
    v: ["value author"],
    c: ["inputs author", "conditions author"],
    s: ["inputs author", "outputs author", "scriptlet"],
    t: ["inputs user", "inputHandle", "outputs user", "subflowSlots"],
    t2: ["inputs user", "inputHandle", "outputs user", "subflowSlots"],
    p: ["inputs user", "outputs user", "subflowSlots"],
    x: [],
  });
});

test("links, conditions and other nodes follow a handle that gets another name or goes, or leave it alone", async () => {
  const { designer, packageMeta } = await open();
  const section = <Section>(id: string, type: "inputs" | "outputs" | "conditions" | "subflowSlots") =>
    designer.nodes.peek(id)!.findSection(type) as Section;
  // The input note is one that t has added, so nothing outside t may follow: t2 has its own note
  // and keeps "two" under the old name.
  section<HandleSectionStore>("t", "inputs").renameHandle("note", "word");
  const values = ["t", "t2"].map((id) => designer.nodes.peek(id)!.meta.$.handleInputsFrom.peek()!.at(-1));
  expect(values).toEqual([
    { handle: "word", value: "one" },
    { handle: "note", value: "two" },
  ]);
  // A slot's input belongs to the slotflow, not to the node. The link inside the slotflow has to
  // follow, and so do the definition and the value in t2, which fills its slot with the same
  // slotflow.
  section<SlotsSectionStore>("t", "subflowSlots").slot("sip")!.renameHandle("sugar", "honey");
  const filling = packageMeta.slotflows.byName.peek("+slotflow#1")!;
  expect(filling.connectedInputHandles.peek()).toEqual(["honey"]);
  const duplicate = designer.nodes.peek("t2")!.meta.manifest.toJSON();
  expect(duplicate["slots"]).toMatchObject([
    { inputs_def: [{ handle: "honey" }], inputs_from: [{ handle: "honey", value: 1 }] },
  ]);
  // The edge starts at t's extra, so renaming the equal name in t2 must leave it alone; the same
  // rename in t then moves it.
  section<HandleSectionStore>("t2", "outputs").renameHandle("extra", "more");
  expect([...designer.edges.$.peek().keys()]).toEqual(["node(t:extra) → node(t2:leaf)"]);
  section<HandleSectionStore>("t", "outputs").renameHandle("extra", "most");
  expect([...designer.edges.$.peek().keys()]).toEqual(["node(t:most) → node(t2:leaf)"]);
  // Deleting the output takes the source out of t2's link, but the entry for leaf stays, with an
  // empty list.
  section<HandleSectionStore>("t", "outputs").deleteHandle("most");
  const links = designer.nodes.peek("t2")!.meta.manifest.$.inputs_from.peek();
  expect(links![0]).toEqual({ handle: "leaf", from_node: [] });
  // Expressions name their input by handle, so they must follow or they would test an input that
  // is gone.
  section<HandleSectionStore>("c", "inputs").renameHandle("in", "from");
  const [yes] = section<ConditionSectionStore>("c", "conditions").$.handles.peek() as ConditionCase[];
  expect(yes!.test!.expressions.rows$.peek()[0]!.expression$.peek().input_handle).toBe("from");
});

test("of a condition with thousands of expressions few are open at first, whatever is stored, and each opens", async () => {
  const { designer } = await open();
  // Says that the last case, o99, was left open. The layout remembers this before the node exists,
  // so it is there when the section is first made.
  const stored = { conditions: { collapsed: { o99: { "": false } } } };
  designer.layout.remember("nodes", "many", { sections: stored });
  const expression = { input_handle: "in", operator: "==", value: 1 } as const;
  const cases = Array.from({ length: 100 }, (_, index) => ({
    handle: `o${index}`,
    expressions: Array(25).fill(expression),
  }));
  designer.flow.upsertNodes([{ node_id: "many", inputs_def: [{ handle: "in" }], conditions: { cases } }]);
  const section = designer.nodes.peek("many")!.findSection<ConditionSectionStore>("conditions")!;
  const tests = (section.$.handles.peek() as ConditionCase[]).flatMap(({ test: own }) => own ?? []);
  const openCases = () => tests.flatMap(({ collapsed$ }, index) => (collapsed$.peek() ? [] : index));
  // With 25 expressions in a case, the first two cases make 50 open rows out of 2500. Case 99
  // stays folded although the stored state says otherwise.
  expect(openCases()).toEqual([0, 1]);
  // The start state is no lock: a late case opens and an early one folds, which leaves 1 and 99.
  tests[99]!.collapsed$.set(false);
  tests[0]!.collapsed$.set(true);
  expect(openCases()).toEqual([1, 99]);
});

test("a value that is set in a node leaves the entries of handles that its block doesn't have just now", async () => {
  const { designer } = await open();
  const { meta } = designer.nodes.peek("t2")!;
  // Replaces all entries, so leaf has no value of its own and shows the default of its block. No
  // input of t2 is called gone.
  meta.manifest.$$.inputs_from.set([{ handle: "gone", value: "kept" }]);
  const inputs = designer.nodes.peek("t2")!.findSection<HandleSectionStore>("inputs")!;
  const leaf = inputs.row("leaf")!;
  expect(leaf.context.defaultValue$!.peek()).toBe("green");
  // The new entry is added after the one for gone; a list rebuilt from the known handles would
  // drop "kept".
  leaf.context.value$!.set("black");
  expect(meta.manifest.$.inputs_from.peek()).toEqual([
    { handle: "gone", value: "kept" },
    { handle: "leaf", value: "black" },
  ]);
});

test("a subflow shows its handles at its ends and on itself, as one list with one set of folds", async () => {
  const { designer } = await open("pot");
  // The end inside the flow and the subflow's own node use different section types for the same
  // inputs, hence the two names to look for.
  const [inside, outside] = [designer.ends.get("input")!, designer.self!].map(
    (node) => node.findSection("subflowInput", "inputs") as HandleSectionStore,
  ) as [HandleSectionStore, HandleSectionStore];
  // Hot starts folded because the manifest says collapsed: true. The fold and the rename are then
  // made inside and read outside.
  expect([...outside.$.groupCollapsed.peek()]).toEqual(["Hot"]);
  inside.toggleGroup("Hot");
  inside.renameHandle("water", "milk");
  expect([outside.$.groupCollapsed.peek().size, outside.$.allHandleNames.peek()]).toEqual([0, ["milk"]]);
  const given = designer.ends.get("output")!.findSection("subflowOutput") as HandleSectionStore;
  // Only the flow's end of the edge gets the new name: the output tea of node make is another
  // handle that happens to be called the same.
  given.renameHandle("tea", "drink");
  expect([...designer.edges.$.peek().keys()].toSorted()).toEqual([
    "flow(milk) → node(make:leaf)",
    "node(make:tea) → flow(drink)",
  ]);
});
