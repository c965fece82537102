/*
 * Tries the canvas as people use it: through menus, keys, pastes and the buttons in a node, and
 * with flows large enough that not everything is drawn. `openCanvas` opens a project with one
 * flow, gives its nodes sizes and renders the canvas. The tests then act on the page and check the
 * stores, the manifests or what is drawn. Each opened canvas leaves its clean-up in `close`, which
 * runs after the test.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { createDesignerSections } from "#/pages/designer/blocks/designer-sections";
import { toCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import { toClipboardText } from "#/pages/designer/core/clipboard/copied-nodes";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { toasts$ } from "#/pages/kit/toast";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { DesignerCanvas } from "./designer-canvas";
import { SectionViewsContext } from "./sections/section-view";
import { sectionViews } from "./sections/section-views";

/**
 * Replaced by `openCanvas`. Until then it does nothing, so the clean-up also works after a test
 * that failed before it had a canvas.
 */
let close = async () => {};
afterEach(async () => {
  leaveUser();
  await close();
});

const flow = `nodes:
  - {node_id: leaf, values: []}
  - {node_id: water, values: []}
  - {node_id: cup, values: []}`;
/**
 * The comment is in the layout and not in the flow, so it is a node on the canvas but no step.
 */
const layout = JSON.stringify({ commentNodes: { note: { title: "note" } } });

/**
 * In the order in which `there` lists them: the steps first, then the comments.
 */
const all = "leaf water cup note";

/** The ways to delete something, and what should then be left. */
const ways: readonly (readonly [string, (nodeOf: (name: string) => HTMLElement) => unknown, string])[] = [
  [
    "the menu of what is selected",
    (nodeOf) => {
      fireEvent.contextMenu(nodeOf("water"));
      return press("Delete", "menuitem");
    },
    "leaf cup note",
  ],
  ["the menu of a step", (nodeOf) => chooseFor(nodeOf("water"), "Delete"), "leaf cup note"],
  ["the menu of a comment", (nodeOf) => chooseFor(nodeOf("note"), "Delete"), "leaf water cup"],
  [
    "a key",
    async (nodeOf) => {
      const node = nodeOf("water");
      fireEvent.click(node);
      // A click made by `fireEvent` doesn't move the focus as a real one does, so the node is
      // given it by hand before the key goes down.
      node.focus();
      fireEvent.keyDown(node, { key: "Delete", code: "Delete" });
      // The key is let go as well, because each way is tried twice on the same canvas.
      fireEvent.keyUp(node, { key: "Delete", code: "Delete" });
    },
    "leaf cup note",
  ],
];

/**
 * The button is looked for within the node, as every node may have one of that name. The menu item
 * is not, since a menu needn't be drawn inside its node.
 */
async function chooseFor(node: HTMLElement, item: string): Promise<void> {
  fireEvent.click(within(node).getByRole("button", { name: "More actions" }));
  await press(item, "menuitem");
}

/**
 * Answers for "text" alone and gives nothing for markup, so the nodes must be read from plain
 * text. The event goes to the body, which leaves the press on the pane as the one thing that
 * points at the canvas.
 */
function pasteInto(container: HTMLElement, copied: string): void {
  const clipboardData = { getData: (type: string) => (type === "text" ? copied : "") };
  fireEvent.pointerDown(container.querySelector(".react-flow__pane")!);
  fireEvent.paste(document.body, { clipboardData });
}

async function openCanvas(text = flow, ui = layout, views = sectionViews) {
  const { project, packageMeta, open } = await openTestDesigners(
    { "flows/main/flow.zv.yaml": text, "flows/main/.flow.ui.zv.json": ui },
    { createSections: createDesignerSections },
  );
  const designer = open();
  // Holds on to this designer and this project. The designer goes first, while the project that it
  // works on is still open.
  close = async () => {
    designer.dispose();
    await project.close();
  };
  // Reads the maps anew at each call, so `there` also tells of nodes that were added or deleted
  // after the canvas was opened.
  const stores = () => [...designer.nodes.$.peek().values(), ...designer.comments.$.peek().values()];
  for (const { measured$ } of stores()) measured$.set({ width: 450, height: 100 }); // until then they are hidden
  const { container } = await renderForUser(
    <SectionViewsContext value={views}>
      <DesignerCanvas designer={designer} />
    </SectionViewsContext>,
  );
  const there = () => Array.from(stores(), ({ nodeId }) => nodeId).join(" ");
  // The canvas puts something before the name in its ids. With the colon in the search, "leaf"
  // doesn't find a node called "tealeaf".
  const nodeOf = (name: string) => container.querySelector<HTMLElement>(`[data-id$=":${name}"]`)!;
  return { designer, packageMeta, there, container, nodeOf };
}

// Both answers are given on one canvas, "Cancel" first, so the second round also shows that a
// refusal leaves the node there to be deleted. Before each answer everything must still be there.
test.each(ways)("%s deletes what people have pointed at, once they agree", async (_, remove, left) => {
  const { nodeOf, there } = await openCanvas();
  for (const [answer, rest] of [
    ["Cancel", all],
    ["Delete", left],
  ] as const) {
    await remove(nodeOf);
    await screen.findByRole("alertdialog");
    expect(there()).toBe(all);
    await press(answer);
    await waitFor(() => expect(there()).toBe(rest));
  }
});

test("a menu changes the step that it belongs to, and that of what is selected changes and copies all of it", async () => {
  const { designer, nodeOf, there } = await openCanvas();
  // Asks the manifests of the flow and not the page, so it tells what would be saved. Comments
  // aren't among these nodes.
  const ignored = () => [...designer.flow.nodes.values()].filter(({ manifest }) => manifest.$.ignore.peek());
  await chooseFor(nodeOf("water"), "Ignore this node");
  expect(ignored().map(({ nodeId }) => nodeId)).toEqual(["water"]);
  await chooseFor(nodeOf("water"), "Enable this node");
  expect(ignored()).toEqual([]);

  // The comment is selected too, yet 3 are expected below, as `ignored` counts steps alone.
  designer.select([...designer.nodes.values(), ...designer.comments.values()]);
  for (const [item, count] of [
    ["Ignore selected nodes", 3],
    ["Enable selected nodes", 0],
  ] as const) {
    fireEvent.contextMenu(nodeOf("water"));
    await press(item, "menuitem");
    expect(ignored()).toHaveLength(count);
  }
  fireEvent.contextMenu(nodeOf("water"));
  await press("Duplicate", "menuitem");
  // Three steps and one comment, each twice: 8.
  expect(there().split(" ")).toHaveLength(8);
});

test("steps from elsewhere bring their packages along when people agree, or else don't come", async () => {
  const { container, packageMeta, there } = await openCanvas();
  // The flow has no dependencies yet, so a step from this package can't come without adding one.
  const origin = { packageName: "sky", packageVersion: "1.0.0" };
  const data = { node_id: "rain", task: "sky::rain" };
  const copied = toClipboardText({
    ...origin,
    flowPath: "/a/flow.zv.yaml",
    nodes: [{ ...origin, nodeId: "rain", type: "task", data, ui: {} }],
  });
  // "Cancel" goes first: it must leave both the steps and the dependencies as they were. The other
  // way round, the package would be there already.
  for (const [answer, steps, packages] of [
    ["Cancel", all, undefined],
    ["Paste", expect.stringContaining("rain"), { sky: "1.0.0" }],
  ] as const) {
    pasteInto(container, copied);
    await press(answer);
    await waitFor(() => expect(there()).toEqual(steps));
    expect(packageMeta.manifest.$.dependencies.peek()).toEqual(packages);
  }
});

test("steps that would make a flow too long to be opened again don't come, and people hear why", async () => {
  const { container, there } = await openCanvas();
  // Written out, these numbers have 1,088,890 digits, and the commas between them add 199,999
  // characters.
  const value = Array.from({ length: 200_000 }, (_, index) => index);
  const data = { node_id: "rain", values: [{ handle: "days", value }] };
  const copied = toClipboardText({
    packageName: "sky",
    packageVersion: "1.0.0",
    flowPath: "/a/flow.zv.yaml",
    nodes: [{ nodeId: "rain", type: "value", data, ui: {} }],
  });
  pasteInto(container, copied);
  // The message is waited for first. Checked earlier, the unchanged steps could just mean that the
  // paste hadn't got that far.
  await waitFor(() => expect(toasts$.peek()[0]?.content).toMatch(/too long to be opened again/));
  expect(there()).toBe(all);
});

test("the button that deletes a row deletes that row", async () => {
  const asks = ["a", "b", "c"].map((value) => `{input_handle: in, operator: "==", value: ${value}}`);
  const { designer, nodeOf } = await openCanvas(`nodes:
  - node_id: v
    values:
      - {handle: list, json_schema: {type: array}, value: [a, b, c]}
      - {handle: size, json_schema: {enum: [a, b, c]}}
  - node_id: c
    inputs_def: [{handle: in}]
    conditions: {cases: [{handle: yes, expressions: [${asks.join()}]}]}`);
  // Finds the buttons anew at each press, as the rows move up when one is deleted. `nth` counts
  // from 0, and -1 is the last. `act` lets React finish before the next press.
  const pressNth = (place: HTMLElement, name: string, nth: number) =>
    act(async () => fireEvent.click(within(place).getAllByRole("button", { name }).at(nth)!));
  // Of the rows a, b and c, 1 is b, so a and c should be left.
  await pressNth(nodeOf("v"), "Delete", 1);
  // The second handle is `size`, whose settings are used from here on.
  await pressNth(nodeOf("v"), "Input Handle Config", 1);
  const settings = screen.getByRole("region", { name: "Input Handle Config" });
  await pressNth(settings, "Expand", -1);
  // With the handle's own button at 0, the values a, b and c have 1, 2 and 3, so this deletes b.
  await pressNth(settings, "Delete", 2); // the first deletes the handle
  await pressNth(nodeOf("c"), "Delete condition", 1);
  // Taken before the last press, which deletes `size` and its values with it.
  const [values, conditions] = ["v", "c"].map((id) => designer.flow.nodes.peek(id)!.manifest.toJSON());
  expect(values).toMatchObject({ values: [{ value: ["a", "c"] }, { json_schema: { enum: ["a", "c"] } }] });
  const left = [{ value: "a" }, { value: "c" }];
  expect(conditions).toMatchObject({ conditions: { cases: [{ expressions: left }] } });
  await pressNth(settings, "Delete", 0);
  expect(designer.flow.nodes.peek("v")!.$.allOutputHandleNames.peek()).toEqual(["list"]);
});

test("of thousands of handles a node draws the first, those with links and the last, and more when people ask", async () => {
  const names = Array.from({ length: 3000 }, (_, index) => `v${index}`);
  const { nodeOf } = await openCanvas(`nodes:
  - {node_id: v, values: [${names.map((handle) => `{handle: ${handle}}`).join()}]}
  - node_id: c
    inputs_def: [{handle: in}]
    inputs_from: [{handle: in, from_node: [{node_id: v, output_handle: v2000}]}]
    conditions: {cases: []}`);
  const drawn = () =>
    Array.from(nodeOf("v").querySelectorAll(".source"), (dot) => dot.getAttribute("data-handleid"));
  const last = names.slice(-10);
  const idsOf = (handles: readonly string[]) => handles.map((name) => toCanvasHandleId(name));
  // The first 100, the linked v2000 and the last 10 make 111, which leaves 2889 of the 3000 for
  // the text below.
  expect(drawn()).toEqual(idsOf([...names.slice(0, 100), "v2000", ...last]));
  const more = screen.getByText("2889 more");
  // v2990 is the first of the last ten, so the gap must be announced before it.
  const next = nodeOf("v").querySelector(`[data-handleid="${toCanvasHandleId("v2990")}"]`)!;
  expect(more.compareDocumentPosition(next)).toBe(Node.DOCUMENT_POSITION_FOLLOWING); // where they are missing
  fireEvent.click(more);
  // One press adds the next hundred, v100 to v199, and keeps the linked one and the last ten.
  expect(drawn()).toEqual(idsOf([...names.slice(0, 200), "v2000", ...last]));
});

test("a part of a step that can't be drawn says so, and takes nothing else away", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  // A switch and not a single throw, because React may render again by itself after an error, and
  // a view that fails once could then succeed before anyone presses "Retry".
  let isFaulty = true;
  const value = () => {
    if (isFaulty) throw new Error("No type has such a step");
    return "Green";
  };
  const { nodeOf } = await openCanvas(flow, layout, { ...sectionViews, value });
  // The other two steps have the faulty part as well, so the search stays within one.
  const leaf = within(nodeOf("leaf"));
  leaf.getByText("This part can't be shown.");
  leaf.getByRole("button", { name: "More actions" });
  isFaulty = false;
  fireEvent.click(leaf.getByRole("button", { name: "Retry" }));
  leaf.getByText("Green");
});

test("the last of many inputs stand under their own heading", async () => {
  const names = Array.from({ length: 150 }, (_, index) => `{handle: a${index}}`);
  // The heading comes after 110 inputs and has 40 below it. If inputs are cut like the outputs
  // above, it lies in the gap between the first hundred and the last ten, and has to be drawn all
  // the same.
  const inputs = [...names.slice(0, 110), "{group: Sizes}", ...names.slice(110)].join();
  const { nodeOf } = await openCanvas(`nodes:
  - {node_id: c, task: {executor: {name: nodejs}, inputs_def: [${inputs}]}}`);
  within(nodeOf("c")).getByDisplayValue("Sizes");
});

test.each([
  ["thousands of nodes some hundred", { nodes: 1200, handles: 0 }, { step: 100, all: 300 }],
  ["hundreds with a hundred rows some dozen", { nodes: 200, handles: 100 }, { step: 20, all: 60 }],
])("of %s are drawn, one step after the other", async (_, flowOf, drawn) => {
  const count = () => document.querySelectorAll(".react-flow__node").length;
  const counts = new Set<number>();
  // Notes each number of nodes that the page passes through. It watches before the canvas opens,
  // or the first step could be missed.
  const observer = new MutationObserver(() => counts.add(count()));
  observer.observe(document.body, { childList: true, subtree: true });
  const values = Array.from({ length: flowOf.handles }, (_value, index) => `{handle: h${index}}`).join();
  const nodes = Array.from(
    { length: flowOf.nodes },
    (_node, index) => `{node_id: n${index}, values: [${values}]}`,
  );
  // An empty layout has no comment, which would count as a node too.
  await openCanvas(`nodes: [${nodes.join()}]`, "{}");
  await waitFor(() => expect(count()).toBe(drawn.all));
  observer.disconnect();
  // Drawn all at once, 300 nodes would leave no 100 among the counts.
  expect([...counts]).toContain(drawn.step);
});

test("what is wrong shows from far away, but not in hundreds of steps with hundreds of handles", async () => {
  const handles = Array.from({ length: 250 }, (_, index) => `{handle: h${index}}`).join();
  const small = Array.from({ length: 250 }, (_, index) => `{node_id: n${index}, values: [{handle: h}]}`);
  const { designer } = await openCanvas(`nodes: [{node_id: large, values: [${handles}]}, ${small.join()}]`);
  const sectionsOf = (id: string) => designer.nodes.peek(id)!.sections$.peek();
  // An empty list could also mean that nothing has been worked out yet. Once the last small step
  // has its section, the empty list of the large one counts.
  await waitFor(() => expect(sectionsOf("n249")).toHaveLength(1));
  expect(sectionsOf("large")).toEqual([]);
});

test("of hundreds of comments, those are drawn that people come close to", async () => {
  const ids = Array.from({ length: 200 }, (_, index) => `c${index}`);
  const ui = JSON.stringify({ commentNodes: Object.fromEntries(ids.map((id) => [id, { content: "Tea" }])) });
  const { container } = await openCanvas(flow, ui);
  // All 200 have their place on the canvas, but the text of none is drawn.
  expect(container.querySelectorAll(".react-flow__node-comment_node")).toHaveLength(200);
  expect(screen.queryAllByText("Tea")).toHaveLength(0);
});
