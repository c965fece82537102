/*
 * Checks that a package's own scripts can draw on a workflow node and write changes back to the
 * package's files. The tests hand a small package, held as texts, to the bench page, work the
 * drawn controls through two nested frames, and read the YAML back to see the changes arrive. The
 * fixture scripts run in the browser, so they can't use anything declared in this module. The
 * first press in a frame goes through comeTo, since typing there needs the frame to have let the
 * pointer in.
 */
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { toCanvasNodeId } from "#/pages/designer/core/canvas-ids";
import { openTestPage } from "./open-test-page";
import type * as canvasNodes from "./pages/canvas-nodes";

declare const bench: typeof canvasNodes;

/**
 * The files are handed over with paths relative to the package, but are read back under
 * /app/workspace.
 */
const flow = "/app/workspace/subflows/main/subflow.zv.yaml";

/** Counts what has been pressed, here and in the options of the node. */
const renderer = `export default {
  setup(element, context) {
    const { nodeId, state$, executorOptions$, registerActions, resolveStaticResource } = context;
    const button = element.appendChild(document.createElement("button"));
    const show = () => (button.textContent = nodeId + " " + state$.ensure(() => 1).value);
    show();
    state$.subscribe(show);
    context.events.on("finished", show);
    context.sendServiceMessage({ type: "drawn" });
    button.onclick = () => {
      state$.set(state$.value + 1);
      executorOptions$.set({ pressed: state$.value });
    };
    registerActions([{ type: "openDocs", onClick: async () => {
      button.textContent = await (await fetch(resolveStaticResource("./docs.txt"))).text();
    } }]);
    return () => state$.set(state$.value + 10); // stored on its way out
  },
}`;

/**
 * Values go both ways: typing sets store.value$, and the subscription puts changes from outside
 * back into the field. The label joins the handle and the names of all handles, so the single
 * input gives "town of town", by which both tests find it.
 */
const widget = `export function place(element, { store, handle, allHandleNames, postMessage }) {
  postMessage("drawn", handle);
  const field = element.appendChild(document.createElement("input"));
  field.ariaLabel = handle + " of " + allHandleNames.value;
  store.value$.subscribe((value) => (field.value = value));
  field.value = store.value$.value;
  field.oninput = () => store.value$.set(field.value);
}`;

/**
 * The names must agree across these texts: the node runs self::brew, which is the folder under
 * tasks; that task draws with ui.js and shows its input with self::place, the widget that
 * package.zv.yaml contributes and widgets.js exports.
 */
const files = {
  "package.zv.yaml":
    "name: maps\ncontributes: {input_widgets: {render: widgets.js, widgets: [{name: place}]}}",
  "widgets.js": widget,
  "tasks/brew/task.zv.yaml": `render: ui.js
inputs_def: [{handle: town, value: Lisbon, json_schema: {type: string, "ui:widget": "self::place"}}]`,
  "tasks/brew/ui.js": renderer,
  "tasks/brew/docs.txt": "Brew for three minutes",
  "subflows/main/subflow.zv.yaml": "nodes: [{node_id: a, task: self::brew}]",
};

test("the code of a package draws on nodes, and edits their values and options", async () => {
  const page = await openTestPage("canvas-nodes");
  await page.evaluate((texts) => bench.open({ files: texts, scheme: "dark" }), files);
  await page.getByRole("button", { name: "optimize layout" }).click();
  const read = (path: string) => page.evaluate((own) => bench.readFile(own), path);
  const node = page.locator(`.react-flow__node[data-id="${toCanvasNodeId("a")}"]`);
  // Frame 0 holds the widget of the input, frame 1 the task's own drawing. In both, the package's
  // code runs one frame further in.
  const frame = (index: number) => node.locator("iframe").nth(index);
  const drawn = (index: number) => frame(index).contentFrame().locator("iframe").contentFrame();

  const town = drawn(0).getByRole("textbox", { name: "town of town" });
  await comeTo(frame(0), town);
  const colour = () => town.evaluate((field) => getComputedStyle(field.parentElement!).color);
  await expect.poll(colour).toBe("rgb(255, 255, 255)"); // the node is dark
  await town.fill("Porto");
  await expect.poll(() => read(flow)).toContain("value: Porto");
  await town.fill("${{ZV_SECRET:Custom,mydb,user}}");
  await expect.poll(() => town.inputValue()).toBe("Porto"); // it would get the secret with the next run
  expect(await read(flow)).toContain("value: Porto");

  // The state starts at 1. The click makes it 2, which reaches the file as "pressed: 2". Reload
  // runs the returned cleanup, which adds 10, so the new drawing starts from the stored 12.
  await comeTo(frame(1), drawn(1).getByRole("button", { name: "a 1" }));
  await expect.poll(() => read(flow)).toContain("pressed: 2");
  await node.getByRole("button", { name: "Reload" }).click();
  await drawn(1).getByRole("button", { name: "a 12" }).waitFor();
  await node.getByRole("button", { name: "Open docs" }).click();
  await drawn(1).getByRole("button", { name: "Brew for three minutes" }).waitFor();
});

test("it edits what a block by itself begins with, too", async () => {
  const page = await openTestPage("canvas-nodes");
  await page.evaluate((texts) => bench.open({ files: texts, taskBlock: "brew" }), files);
  const frame = page.locator("iframe");
  const town = frame
    .contentFrame()
    .locator("iframe")
    .contentFrame()
    .getByRole("textbox", { name: "town of town" });
  await comeTo(frame, town);
  await town.fill("Porto");
  // With no workflow around the block, the edit lands in the task's own file instead of in a node.
  const path = "/app/workspace/tasks/brew/task.zv.yaml";
  await expect.poll(() => page.evaluate((own) => bench.readFile(own), path)).toContain("value: Porto");
});

/**
 * The browser's tools click within a frame without coming there, and only who comes gets the keyboard. The view may still be
 * moving then.
 */
async function comeTo(frame: Locator, control: Locator): Promise<void> {
  // The control is measured anew on each try, since a point taken while the view moves may miss it
  // later. getAttribute gives null once "inert" is gone, which ends the polling.
  const come = async () => {
    const { x, y } = (await control.boundingBox())!;
    await control.page().mouse.move(x + 1, y + 1);
    return frame.getAttribute("inert");
  };
  await expect.poll(come).toBeNull();
  await control.click();
}
