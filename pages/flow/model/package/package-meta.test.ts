/*
 * Opens small packages and checks that their live objects keep up with each other, with the files
 * and with the language. The tests write through the settable cells or the stores and read the
 * result from derived cells, from the manifest's JSON or from the text that waits to be saved. A
 * change that comes from outside is put into the files first and then needs a refresh to be seen.
 * The last tests but a few are about timing: what is removed, added or rewritten while a read is
 * still under way.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { PackageMeta } from "./package-meta";
import { planTaskBlockConversion } from "./task-block-conversion";
import { openTestPackage } from "./test-package";

let packageMeta: PackageMeta;
afterEach(() => packageMeta.dispose());

/**
 * Keeps the package for nodeOf and the hook above, and hands on the rest, such as the files and
 * the language. Paths are given relative to the package, which lies in /app.
 */
async function open(files: Readonly<Record<string, string>>) {
  const opened = await openTestPackage(files);
  ({ packageMeta } = opened);
  return opened;
}

const nodeOf = (flow: string, node: string) => packageMeta.flows.byName.get(flow)!.nodes.get(node)!;

const en = (texts: object) => ({ "zv-locales/en.json": JSON.stringify(texts) });

test("a node shows what its block, its own fields and the language say, and follows them", async () => {
  const { language$ } = await open({
    ...en({ sum: "Sum" }),
    "zv-locales/zh-CN.json": JSON.stringify({ sum: "求和", 5: 5 }),
    "tasks/sum/task.zv.yaml": `icon: ":a:b:"\ninputs_def: [{handle: a}]\nadditional_inputs: {handle: x, kind: number}`,
    "flows/main/flow.zv.yaml": `nodes: [{node_id: n, title: "%sum%", task: self::sum, inputs_def: [{handle: b, kind: lost, value: 1}]}]`,
  });
  const node = nodeOf("main", "n");
  expect([node.$.title.value, node.$.icon.value]).toEqual(["Sum", ":a:b:"]);
  language$.set("zh-CN");
  expect(node.$.title.value).toBe("求和");
  // The node wrote the kind "lost" for b, but the block's additional_inputs say "number", and the
  // block wins. The value is the node's own.
  expect(node.$.allInputHandleDefs.value).toEqual([
    { handle: "a" },
    { handle: "b", kind: "number", value: 1 },
  ]);
  node.$$.additionalInputDefs.set([{ handle: "c", kind: "number", value: 2 }]);
  // The kind isn't written, since it comes from the block.
  expect(node.manifest.toJSON().inputs_def).toEqual([{ handle: "c", value: 2 }]);
  packageMeta.taskBlocks.remove("sum");
  // Without its block the node shows no inputs, and setting them changes nothing in the manifest:
  // c and its value are still there afterwards.
  node.$$.additionalInputDefs.set([]);
  expect(node.$.allInputHandleNames.value).toEqual([]);
  expect(node.manifest.toJSON().inputs_def).toEqual([{ handle: "c", value: 2 }]);
});

test("a link that leads nowhere is hidden, and comes back with what it leads to", async () => {
  await open({
    "flows/main/flow.zv.yaml": `nodes:
  - {node_id: v, values: [{handle: old}]}
  - {node_id: w, values: [{handle: x}], inputs_from: [{handle: x, from_node: [{node_id: v, output_handle: new}]}]}`,
  });
  const [source, target] = [nodeOf("main", "v"), nodeOf("main", "w")];
  // The link asks for "new" while v has only "old", so neither end counts it. The manifest of w
  // isn't touched in this test; only the values of v change.
  expect(source.$.connectedOutputHandles.value).toEqual([]);
  if (source.manifest.nodeType === "value") source.manifest.$$.values.set([{ handle: "new" }]);
  expect(source.$.connectedOutputHandles.value).toEqual(["new"]);
  expect(target.$.handleInputsFrom.value).toHaveLength(1);
});

test.each([
  ["AND", "is not null", { kind: "k", json_schema: { type: "string" }, nullable: false }],
  ["OR", "is null", { kind: "k", json_schema: { type: "null" }, nullable: false }],
  ["OR", "is empty", { kind: "k", json_schema: { type: "string" }, nullable: true }],
])("a case that asks %s whether its input %s tells what comes out", async (logical, operator, def) => {
  await open({
    "flows/main/flow.zv.yaml": `nodes:
  - node_id: if
    inputs_def: [{handle: x, kind: k, nullable: true, json_schema: {type: string}}]
    conditions: {cases: [{handle: yes, logical: ${logical}, expressions: [{input_handle: x, operator: ${operator}}]}], default: {handle: no}}`,
  });
  // The input is a string or null. "is not null" takes the null away, "is null" leaves nothing but
  // null, and "is empty" says nothing about it, so the definition passes unchanged. The default
  // output keeps the full definition in all three rows.
  expect(nodeOf("main", "if").$.allOutputHandleDefs.value).toEqual([
    { handle: "yes", ...def },
    { handle: "no", kind: "k", json_schema: { type: "string" }, nullable: true },
  ]);
});

test("a slotflow has the ends of the slot that it fills, and writes inputs that it adds into the node's manifest", async () => {
  // The first slot entry names a node "other" that the subflow doesn't have. It has to be passed
  // over without hiding the second one, which is the real use of fill.
  await open({
    "subflows/all/subflow.zv.yaml": `nodes: [{node_id: each, slot: {inputs_def: [{handle: item}], outputs_def: [{handle: done}]}}]`,
    "flows/main/flow.zv.yaml": `nodes:
  - {node_id: a, subflow: self::all, slots: [{slot_node_id: other, slotflow: self::x}, {slot_node_id: each, slotflow: self::fill}]}`,
    "slotflows/fill/slotflow.zv.yaml": "",
  });
  const slotflow = packageMeta.slotflows.byName.get("fill")!;
  // These inputs land in the slot entry of node a, the one that uses the slotflow, and are listed
  // after the slot's own.
  slotflow.$$.additionalInputDefs.set([{ handle: "more" }]);
  expect(slotflow.$.inputHandleDefs.value).toEqual([{ handle: "item" }, { handle: "more" }]);
  expect(slotflow.$.outputHandleDefs.value).toEqual([{ handle: "done" }]);
  expect(nodeOf("main", "a").manifest.toJSON().slots).toEqual([
    { slot_node_id: "other", slotflow: "self::x" },
    { slot_node_id: "each", slotflow: "self::fill", inputs_def: [{ handle: "more" }] },
  ]);
  // The slot entry of node a has to take the new id as well, or the slotflow would no longer find
  // its use.
  packageMeta.subflowBlocks.byName.get("all")!.renameNode("each", "every");
  expect(slotflow.$.use.value?.slotNode.nodeId).toBe("every");
});

test("removed nodes leave behind what nobody else uses, but for what fills the slots of tasks", async () => {
  const script = (id: string, name: string) =>
    `{node_id: ${id}, task: {executor: {name: python, options: {entry: scriptlets/${name}.py}}}}`;
  await open({
    "subflows/all/subflow.zv.yaml": "nodes: [{node_id: s, slot: {}}]",
    "tasks/map/task.zv.yaml": "slot_nodes: [{node_id: s, slot: {}}]",
    "slotflows/steps/slotflow.zv.yaml": "",
    "flows/main/flow.zv.yaml": `nodes:
  - {node_id: t, task: self::map, slots: [{slot_node_id: s, slotflow: self::steps}]}
  - {node_id: a, subflow: self::all, slots: [{slot_node_id: s, slotflow: self::one}, {slot_node_id: s, slotflow: self::both}]}
  - {node_id: b, subflow: self::all, slots: [{slot_node_id: s, slotflow: self::both}]}
  - ${script("c", "shared")}
  - ${script("d", "shared")}
  - ${script("e", "own")}`,
    "slotflows/one/slotflow.zv.yaml": `nodes: [{node_id: a, subflow: self::all, slots: [{slot_node_id: s, slotflow: self::two}]}]`,
    "slotflows/two/slotflow.zv.yaml": "",
    "slotflows/both/slotflow.zv.yaml": "",
  });
  const left = vi.fn();
  packageMeta.onDidLeaveBehind(left);
  // Nodes b and d remain. So "both" is still used by b and shared.py by d, while "one" and own.py
  // lose their last user. "two" goes along because only a node inside "one" used it. "steps"
  // filled the slot of a task and is therefore not reported.
  packageMeta.flows.byName.get("main")!.removeNodes(["t", "a", "c", "e"]);
  expect(left).toHaveBeenCalledExactlyOnceWith({
    slotflows: ["one", "two"],
    scripts: ["/app/flows/main/scriptlets/own.py"],
  });
});

test("the number of a node that has gone never comes back, whoever had added the node", async () => {
  await open({ "flows/main/flow.zv.yaml": "nodes: [{node_id: +value#1}, {node_id: +value#3}]" });
  const flow = packageMeta.flows.byName.get("main")!;
  flow.removeNodes(["+value#1"]);
  // 1 stays spent though its node has gone, and 3 is taken, so the two calls give 2 and then 4:
  // asking for a number uses it up.
  expect(["+value", "+value"].map((base) => flow.nodeIds.next(base).number)).toEqual([2, 4]);
});

test("translations go with the last reference to them, wherever it stood", async () => {
  await open({
    ...en({ a: "A", b: "B", c: "C" }),
    "tasks/sum/task.zv.yaml": `slot_nodes: [{node_id: s, slot: {title: "%a%"}}]`,
    "flows/main/flow.zv.yaml": `nodes: [{node_id: n, title: "%a%", description: "%b%", icon: "%c%"}]`,
    "flows/main/.flow.ui.zv.json": JSON.stringify({ comments: [{ title: "%b%" }] }),
  });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] }); // on a busy machine, opening it takes pauses
  try {
    packageMeta.flows.byName.get("main")!.removeNodes(["n"]);
    // Looking for unused texts waits for a timer and then reads files, so promises have to settle
    // between the timers too.
    await vi.runAllTimersAsync();
    // "a" is still named by the slot of the task block and "b" by a comment in the flow's layout
    // file; only "c" has lost its last reference.
    expect(packageMeta.translations.files.en.takeText()).toBe(`{\n  "a": "A",\n  "b": "B"\n}\n`);
  } finally {
    vi.useRealTimers();
  }
});

test("a translation file with broken JSON is left alone until it parses", async () => {
  const { files } = await open({ "zv-locales/en.json": `{"a": "A", "n": 1` });
  const { translations } = packageMeta;
  expect(() => translations.add("Hello, World!")).toThrow("zv-locales/en.json");
  expect(translations.files.en.takeText()).toBeUndefined();
  files.set("/app/zv-locales/en.json", `{"a": "A", "n": 1}`);
  await packageMeta.refresh();
  // Both texts lead to the same key, but they differ, so the second gets a number.
  expect([translations.add("Hello, World!"), translations.add("Hello, world")]).toEqual([
    "hello-world",
    "hello-world2",
  ]);
  // Nothing in this text can serve as a key, so it is called "key", and it goes into the Chinese
  // file alone.
  translations.add("你好");
  expect(JSON.parse(translations.files.en.takeText()!)).toEqual({
    a: "A",
    n: 1,
    "hello-world": "Hello, World!",
    "hello-world2": "Hello, world",
  });
  expect(translations.files["zh-CN"].takeText()).toBe(`{\n  "key": "你好"\n}\n`);
});

test("a file that was read before it went doesn't come back", async () => {
  await open({ "flows/a/flow.zv.yaml": "" });
  const { flows } = packageMeta;
  flows.remove("a");
  // Not awaited yet: the removal in the next line happens while the file is being read, and the
  // read must then give up its result. The file itself is still there, so a later refresh finds
  // it.
  const reading = flows.refresh("/app/flows/a/flow.zv.yaml");
  flows.remove("a");
  expect([await reading, flows.byName.size]).toEqual([undefined, 0]);
  await flows.refresh("/app/flows/a/flow.zv.yaml");
  expect(flows.byName.size).toBe(1);
});

test("a late listing brings nothing back, and takes nothing away that has come meanwhile", async () => {
  await open({ "flows/a/flow.zv.yaml": "title: A", "flows/b/flow.zv.yaml": "" });
  const { flows } = packageMeta;
  const a = flows.byName.get("a");
  const listing = flows.refreshAll();
  flows.remove("b");
  // Only the store knows c; no file is written for it. That is why the next listing drops it,
  // while b, whose file was never deleted, returns.
  flows.add("/app/flows/c/flow.zv.yaml", "");
  await listing;
  expect([...flows.byName.keys()]).toEqual(["a", "c"]);
  // The next one tells what is there.
  await flows.refreshAll();
  expect([...flows.byName.keys()]).toEqual(["a", "b"]);
  // The same object as before, so whoever holds it still has the live one.
  expect(flows.byName.get("a")).toBe(a);
});

test("a long file that others change while it is read says what it says now", async () => {
  const { files } = await open({});
  const { flows } = packageMeta;
  const path = "/app/flows/a/flow.zv.yaml";
  files.set(path, `title: Old\nnodes:\n${"  - node_id: a\n".repeat(5000)}`);
  const reading = [flows.refresh(path), flows.refreshAll()];
  // Lets both reads get under way before the text changes beneath them.
  await Promise.resolve();
  files.set(path, "title: New");
  await flows.refresh(path);
  // Waits for the older reads as well, so that a stale title arriving late would show.
  await Promise.all(reading);
  expect(flows.byName.get("a")?.manifest.$.title.value).toBe("New");
});

test("hundreds of files are read by and by", async () => {
  const { files } = await open({});
  const text = `nodes:\n${Array.from({ length: 50 }, (_, index) => `  - node_id: n${index}\n`).join("")}`;
  for (let index = 0; index < 300; index++) files.set(`/app/flows/f${index}/flow.zv.yaml`, text);
  let turns = 0;
  // Counts how often the event loop gets a turn. Reading all 300 files in one go would keep the
  // timer from firing, and the count would stay near 0.
  const timer = setInterval(() => turns++, 0);
  await packageMeta.refreshContent();
  clearInterval(timer);
  expect(packageMeta.flows.byName.size).toBe(300);
  expect(turns).toBeGreaterThan(5);
});

test("a script becomes a block of its own, and its node's links go on", async () => {
  await open({
    "subflows/main/subflow.zv.yaml": `forward_previews: [s]
nodes:
  - node_id: s
    title: "Python #1"
    timeout: 500
    ignore: true
    task: {executor: {name: python, options: {entry: scriptlets/a.py, future: 1}}, outputs_def: [{handle: out}]}
    inputs_from: [{handle: not declared yet, value: 1}]
  - {node_id: v, values: [{handle: x}], inputs_from: [{handle: x, from_node: [{node_id: s, output_handle: out}]}]}`,
  });
  const flow = packageMeta.subflowBlocks.byName.get("main")!;
  const plan = planTaskBlockConversion(flow, flow.nodes.get("s")!)!;
  expect(plan.script).toEqual({ from: "/app/subflows/main/scriptlets/a.py", to: "__init__.py" });
  // The block comes first, so that the node finds "self::calc" in the store when it is replaced.
  packageMeta.taskBlocks.add("/app/tasks/calc/task.zv.yaml", plan.text);
  plan.replaceNode("self::calc");
  expect(packageMeta.taskBlocks.byName.get("calc")!.manifest.toJSON()).toEqual({
    executor: { name: "python", options: { entry: "__init__.py", future: 1 } },
    outputs_def: [{ handle: "out" }],
  });
  // The new node has another id, and both the preview list and the link of v follow it. The input
  // that no block declares survives, as do the timeout and the ignore flag.
  expect(flow.manifest.toJSON()).toMatchObject({
    forward_previews: ["calc#1"],
    nodes: [
      { node_id: "v", inputs_from: [{ from_node: [{ node_id: "calc#1" }] }] },
      {
        node_id: "calc#1",
        task: "self::calc",
        inputs_from: [{ handle: "not declared yet" }],
        timeout: 500,
        ignore: true,
      },
    ],
  });
});

test("edits are told with the file that waits to be saved; changes from outside are read file by file", async () => {
  const { files } = await open({ "flows/a/flow.zv.yaml": "title: A" });
  const edited: string[] = [];
  packageMeta.onDidEdit((file) => edited.push(file.path));
  files.set("/app/flows/a/flow.zv.yaml", "title: B");
  files.set("/app/tasks/new/task.zv.yaml", "title: New");
  // Every path goes through the same call, which sorts out by itself what is a translation, a
  // block or a flow. The last one belongs to another package and is passed over.
  for (const path of [...files.keys(), "/elsewhere/tasks/x/task.zv.yaml"])
    await packageMeta.refreshFile(path);
  const title = packageMeta.flows.byName.get("a")!.manifest.$$.title;
  expect([title.value, packageMeta.taskBlocks.byName.has("new")]).toEqual(["B", true]);
  title.set("C");
  packageMeta.translations.add("Text");
  // Two entries only: what was read from outside isn't told as an edit, as it has nothing to save.
  expect(edited).toEqual(["/app/flows/a/flow.zv.yaml", "/app/zv-locales/en.json"]);
});
