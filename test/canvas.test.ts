import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { toCanvasNodeId } from "#/pages/designer/core/canvas-ids";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { openTestPage } from "./open-test-page";
import type * as canvasNodes from "./pages/canvas-nodes";
import { typingField } from "./typing-field";

declare const bench: typeof canvasNodes;

const flow = "/app/workspace/subflows/main/subflow.zv.yaml";
const layout = "/app/workspace/subflows/main/.subflow.ui.zv.json";

const nodeOf = (page: Page, id: string) => page.locator(`.react-flow__node[data-id="${toCanvasNodeId(id)}"]`);

async function dragTo(page: Page, from: Locator, to: { readonly x: number; readonly y: number }) {
  await from.hover();
  const { x, y, width, height } = (await from.boundingBox())!;
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + 2, y + height / 2 + 2); // the drag begins here
  await page.mouse.move(to.x, to.y, { steps: 5 });
  await page.mouse.up();
}

test("people put a flow together with the pointer", async () => {
  const page = await openTestPage("canvas-nodes");
  const places = { a: { x: 0, y: 0 }, b: { x: 600, y: 120 } };
  const files = {
    "tasks/brew/task.zv.yaml": "inputs_def: [{handle: leaf}]\noutputs_def: [{handle: tea}]",
    "subflows/main/subflow.zv.yaml": `nodes: [{node_id: a, task: self::brew}, {node_id: b, values: []}]
inputs_def: [{handle: kind}]`,
    "subflows/main/.subflow.ui.zv.json": JSON.stringify({
      nodes: Object.fromEntries(
        Object.entries(places).map(([id, position]) => [id, { rfNode: { position } }]),
      ),
      pseudoNodes: {
        input: { rfNode: { position: { x: -600, y: 40 } } },
        output: { rfNode: { position: { x: 0, y: 400 } } },
      },
    }),
  };
  await page.evaluate((texts) => bench.open({ files: texts }), files);
  const read = (path: string) => page.evaluate((own) => bench.readFile(own), path);
  const [tea, leaf] = [nodeOf(page, "a").locator(".source"), nodeOf(page, "a").locator(".target")];

  // A wire on a card makes a handle there.
  const output = page.locator('[data-section="subflowOutput"]');
  await output.hover(); // once the flow has come into view
  const card = (await output.boundingBox())!;
  await dragTo(page, tea, { x: card.x + card.width / 2, y: card.y + card.height - 4 });
  await expect.poll(() => read(flow)).toContain("outputs_from");
  expect(await read(flow)).toMatch(/handle: tea[\s\S]*node_id: a/);
  await page.locator(".react-flow__edge").waitFor(); // until then the canvas measures its handles anew

  // The end of a flow can't be deleted, and keeps its links.
  await output.locator("header").first().click();
  await page.locator('[data-id="o:output"].selected').waitFor();
  await page.keyboard.press("Delete");

  // A wire that hangs loose offers what can be connected to it.
  const { x, y } = (await leaf.boundingBox())!;
  await dragTo(page, leaf, { x: x - 40, y: y + 130 });
  await typingField(page).pressSequentially("Value");
  await page.keyboard.press("Enter");
  await expect.poll(() => read(flow)).toContain("node_id: +value#1");

  // Close to the edge of another one, a node stops, and stays there.
  const head = nodeOf(page, "b").locator("header").first();
  const [own, other] = [(await head.boundingBox())!, (await nodeOf(page, "a").boundingBox())!];
  await dragTo(page, head, { x: own.x + own.width / 2, y: other.y + own.height / 2 + 2 });
  await expect.poll(async () => JSON.parse((await read(layout))!).nodes.b.rfNode.position.y).toBe(0);

  await page.keyboard.press("Control+Shift+Delete");
  await expect.poll(() => read(flow)).not.toContain("node_id: b");
  expect(await read(flow)).toMatch(/handle: tea[\s\S]*node_id: a/);
});

test("settings open inside the window, and a wire that is let go outside is gone", async () => {
  const page = await openTestPage("canvas-nodes");
  const files = { "subflows/main/subflow.zv.yaml": "inputs_def: [{handle: leaf}]" };
  await page.evaluate((texts) => bench.open({ files: texts }), files);
  const inputs = page.locator('[data-section="subflowInput"]');
  const dot = inputs.locator(".source");
  const width = await page.evaluate(() => innerWidth);
  const menu = page.locator(`.${designerClasses.quickPickPanel}`);
  await dragTo(page, dot, { x: width / 2, y: 500 });
  await menu.waitFor();
  await page.keyboard.press("Escape");

  const { y } = (await inputs.locator("header").boundingBox())!;
  await dragTo(page, inputs.locator("header"), { x: width - 250, y });
  await inputs.getByRole("button", { name: "Input Handle Config" }).click();
  const settings = page.getByRole("region", { name: "Input Handle Config" });
  const rightEdge = async () => {
    const place = (await settings.boundingBox())!;
    return place.x + place.width;
  };
  await expect.poll(rightEdge).toBeLessThan(width);

  await dragTo(page, dot, { x: width + 150, y: 400 });
  await page.evaluate(() => new Promise(requestAnimationFrame)); // a menu would be there by then
  expect(await menu.count()).toBe(0);
});

const placeInRows = (index: number) => ({ x: (index % 50) * 600, y: Math.floor(index / 50) * 400 });

async function openRows(count: number): Promise<Page> {
  const page = await openTestPage("canvas-nodes");
  const ids = Array.from({ length: count }, (_, index) => `n${index}`);
  const files = {
    "subflows/main/subflow.zv.yaml": `nodes:\n${ids.map((id) => `  - {node_id: ${id}, values: []}`).join("\n")}`,
    "subflows/main/.subflow.ui.zv.json": JSON.stringify({
      nodes: Object.fromEntries(ids.map((id, index) => [id, { rfNode: { position: placeInRows(index) } }])),
    }),
  };
  await page.evaluate((texts) => bench.open({ files: texts }), files);
  return page;
}

test("of a very large flow, what is near is drawn, and the rest is moved and deleted with it", async () => {
  const page = await openRows(2000);
  const read = (path: string) => page.evaluate((own) => bench.readFile(own), path);
  await nodeOf(page, "n1025").waitFor({ state: "attached" }); // in the middle
  expect(await page.locator(".react-flow__node").count()).toBeLessThan(500);

  const moved = async () => {
    const { nodes } = JSON.parse((await read(layout))!);
    const indices = Array.from({ length: 2000 }, (_, index) => index);
    return indices.filter((index) => nodes[`n${index}`].rfNode.position.x > placeInRows(index).x);
  };

  const { width, height } = (await page.locator(".react-flow__pane").boundingBox())!;
  await page.mouse.move(60, height / 2 - 250);
  await page.mouse.down();
  await page.mouse.move(width - 60, height / 2 + 250, { steps: 5 });
  await page.mouse.up();
  await page.locator(".react-flow__nodesselection-rect:focus").press("ArrowRight");
  await expect.poll(moved).not.toEqual([]);
  const framed = await moved();
  const columns = new Set(framed.map((index) => index % 50));
  const rows = new Set(framed.map((index) => Math.floor(index / 50)));
  expect(framed).toHaveLength(columns.size * rows.size); // all within the frame, and no others

  await page.locator(".react-flow__pane").click({ position: { x: 5, y: 5 } });
  await page.keyboard.press("ControlOrMeta+a");
  await nodeOf(page, "n1025").and(page.locator(".selected")).focus();
  await page.keyboard.press("ArrowRight");
  await expect.poll(moved).toHaveLength(2000);
  await page.keyboard.press("ControlOrMeta+Shift+Delete");
  await expect.poll(() => read(flow)).not.toContain("n1999");
});

test("a flow that becomes very large keeps what people see and write in", async () => {
  const page = await openRows(298);
  const node = nodeOf(page, "n120");
  await node.focus();
  await page.keyboard.press("Enter");
  const drawn = (await node.elementHandle())!;
  await page.keyboard.press("ControlOrMeta+c");
  await page.getByText("Copied").first().waitFor();
  await page.keyboard.press("ControlOrMeta+v");
  await expect.poll(() => page.evaluate((own) => bench.readFile(own), flow)).toContain("n120#");
  await page.locator('.react-flow__node[data-id*="n120#"]').waitFor({ state: "attached" });
  expect(await drawn.evaluate((element) => element.isConnected)).toBe(true);

  await page.keyboard.press("ControlOrMeta+Shift+Delete");
  await expect.poll(() => page.evaluate((own) => bench.readFile(own), flow)).not.toContain("n120#");
  // With one step less, those that are out of sight don't come all at once.
  expect(await page.locator(".react-flow__node").count()).toBeLessThan(200);
});

test("steps that are put in order leave each other room for their scripts, though nobody has seen these yet", async () => {
  const page = await openTestPage("canvas-nodes");
  const ids = Array.from({ length: 60 }, (_, index) => `step${index}`);
  const entryOf = (id: string) => `scriptlets/${id}.py`;
  const nodes = ids.map((id) => ({
    node_id: id,
    task: { executor: { name: "python", options: { entry: entryOf(id) } } },
  }));
  const script = "print('a cup of tea')\n".repeat(25);
  const files = {
    "subflows/main/subflow.zv.yaml": JSON.stringify({ nodes }),
    ...Object.fromEntries(ids.map((id) => [`subflows/main/${entryOf(id)}`, script])),
  };
  await page.evaluate((texts) => bench.open({ files: texts }), files);
  await nodeOf(page, "step59").waitFor(); // the canvas hides them until it knows how large they are
  await page.getByRole("button", { name: "optimize layout" }).click();
  await nodeOf(page, "step0").hover(); // stays there, however far a slow machine zooms
  await page.keyboard.down("Control");
  await expect
    .poll(async () => {
      const { width } = (await nodeOf(page, "step0").boundingBox())!;
      if (width < 220) await page.mouse.wheel(0, -100);
      return width;
    })
    .toBeGreaterThan(220); // close enough to read
  await expect.poll(() => page.locator(".cm-content:visible").count()).toBeGreaterThan(1);
  const covered = await page.locator(".react-flow__node").evaluateAll((drawn) => {
    const boxes = drawn.map((node) => node.getBoundingClientRect());
    return boxes.filter((box) =>
      boxes.some(
        (other) => other !== box && other.left === box.left && other.top <= box.top && other.bottom > box.top,
      ),
    ).length;
  });
  expect(covered).toBe(0);
});
