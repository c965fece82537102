import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { toCanvasNodeId } from "#/pages/designer/core/canvas-ids";
import { openTestPage } from "./open-test-page";
import type * as canvasNodes from "./pages/canvas-nodes";

declare const bench: typeof canvasNodes;

const folder = "/app/workspace/subflows/main";
const flow = `${folder}/subflow.zv.yaml`;

async function openNodes(files: Readonly<Record<string, string>>): Promise<Page> {
  const page = await openTestPage("canvas-nodes");
  await page.evaluate((texts) => bench.open({ files: texts }), files);
  await page.getByRole("button", { name: "optimize layout" }).click();
  return page;
}

const nodeOf = (page: Page, id: string) => page.locator(`.react-flow__node[data-id="${toCanvasNodeId(id)}"]`);

test("people write a comment, a node's script and its settings in place, make a block of it, and fill a slot", async () => {
  const page = await openNodes({
    "tasks/brew/task.zv.yaml": "outputs_def: [{handle: tea}]\nslot_nodes: [{node_id: sip, slot: {}}]",
    "subflows/main/scriptlets/s.py": "print('tea')\n",
    "subflows/main/subflow.zv.yaml": `nodes:
  - {node_id: a, task: self::brew}
  - {node_id: s, title: Say it, task: {executor: {name: python, options: {entry: scriptlets/s.py}}}}`,
    "subflows/main/.subflow.ui.zv.json":
      '{"commentNodes": {"note": {"rfNode": {"position": {"x": 0, "y": -300}}}}}',
  });
  const read = (path: string) => page.evaluate((own) => bench.readFile(own), path);
  const script = nodeOf(page, "s");

  await page.getByRole("button", { name: "Edit with Markdown" }).click();
  await page.locator(".cm-content:focus").waitFor();
  await page.keyboard.type("For guests");
  await expect.poll(() => read(`${folder}/.subflow.ui.zv.json`)).toContain("For guests");

  const code = script.getByRole("textbox", { name: "s.py" });
  await code.focus();
  await page.keyboard.press("Tab"); // whoever passes by writes nothing
  expect(await read(`${folder}/scriptlets/s.py`)).toBe("print('tea')\n");
  await code.click();
  await page.keyboard.press("Control+Home");
  await page.keyboard.type("import leaf\n");
  expect(await read(`${folder}/scriptlets/s.py`)).toBe("import leaf\nprint('tea')\n");
  await page.keyboard.press("Delete");
  expect(await script.count()).toBe(1);

  await script.getByRole("button", { name: "More actions" }).click();
  await page.getByRole("menuitem", { name: "Node Settings" }).click();
  const settings = page.getByRole("region", { name: "Node Settings" });
  const timeout = settings.getByRole("textbox", { name: "Timeout" });
  await timeout.fill("1500");
  await page.keyboard.press("Enter");
  await page.keyboard.press("Control+z"); // takes nothing back in a field that people have left
  expect(await timeout.inputValue()).toBe("1500");
  await settings.getByRole("textbox", { name: "Progress weight" }).fill("lots");
  await page.keyboard.press("Enter");
  await settings.getByRole("textbox", { name: "Node ID" }).fill("a");
  await page.getByText("Node ID already exists").waitFor();
  await page.keyboard.press("Enter");
  await expect.poll(() => read(flow)).toContain("timeout: 1500");
  expect(await read(flow)).toContain("node_id: s");
  expect(await read(flow)).not.toContain("progress_weight");

  await script.getByRole("button", { name: "More actions" }).click();
  await page.getByRole("menuitem", { name: "Convert to Task Block" }).click();
  await page.getByRole("dialog").getByRole("textbox", { name: "Block ID" }).press("Enter");
  await expect.poll(() => read(flow)).toContain("self::say_it");
  await page.getByRole("group", { name: "say_it#1" }).and(page.locator(":focus")).waitFor();
  expect(await read("/app/workspace/tasks/say_it/__init__.py")).toContain("import leaf");

  await nodeOf(page, "a").getByRole("button", { name: "unset" }).click();
  await expect.poll(() => read(flow)).toContain("slotflow: self::+slotflow#1");
  await nodeOf(page, "a").getByRole("button", { name: "Edit Slot Flow" }).waitFor();
});

test("who gives a slot another id goes on in its inputs with one click", async () => {
  const page = await openTestPage("canvas-nodes");
  const path = "tasks/brew/task.zv.yaml";
  const block = "slot_nodes: [{node_id: sip, slot: {inputs_def: [{handle: cup}]}}]";
  await page.evaluate((files) => bench.open({ files, taskBlock: "brew" }), { [path]: block });
  await page.getByRole("button", { name: "Slot Node Config" }).click();
  await page.getByRole("textbox", { name: "Node ID" }).fill("gulp");
  await page.getByRole("textbox", { name: "Handle", exact: true }).click();
  await page.keyboard.type("glass");
  await page.keyboard.press("Enter");
  const read = () => page.evaluate((own) => bench.readFile(own), `/app/workspace/${path}`);
  await expect.poll(read).toMatch(/node_id: gulp[^]*handle: glass/);
});

test("a run shows on the nodes that it concerns, with what came of it", async () => {
  const node = (id: string) => `{node_id: ${id}, values: []}`;
  const page = await openNodes({
    "tasks/brew/task.zv.yaml": "outputs_def: [{handle: tea}]",
    "subflows/main/subflow.zv.yaml": `nodes: [{node_id: a, task: self::brew}, ${node("b")}, ${node("c")}]`,
  });
  const run = { session_id: "s", job_id: "j" };
  const at = (node_id: string) => ({ ...run, stacks: [{ flow, node_id, flow_job_id: "j" }] });
  const play = (events: Parameters<typeof bench.play>[0]) => page.evaluate((own) => bench.play(own), events);
  const textOf = (id: string) => nodeOf(page, id).getByRole("status").allTextContents();

  await play([
    { type: "SubflowBlockStarted", block_path: flow, ...run },
    { type: "BlockStarted", ...at("a"), job_id: "a1" },
    { type: "BlockProgress", progress: 42, ...at("a") },
  ]);
  await expect.poll(() => textOf("a")).toEqual(["Running(42%)"]);
  await page.evaluate(() => {
    const changed = new Set<string | undefined>();
    Object.assign(globalThis, { changed });
    new MutationObserver((records) => {
      for (const { target } of records) {
        const element = target instanceof Element ? target : target.parentElement;
        changed.add(element?.closest<HTMLElement>(".react-flow__node")?.dataset["id"]);
      }
    }).observe(document.querySelector(".react-flow__nodes")!, {
      subtree: true,
      childList: true,
      characterData: true,
      attributeFilter: ["class", "aria-label"], // the view still moves, and titles follow it in their style
    });
  });
  await play([
    { type: "BlockPreview", payload: { type: "markdown", data: "Green *tea*" }, ...at("a"), job_id: "a1" },
    { type: "BlockOutput", handle: "tea", output: 0, ...at("a") },
    { type: "BlockFinished", ...at("a") },
    { type: "SubflowBlockFinished", block_path: flow, ...run },
  ]);
  await expect.poll(() => textOf("a")).toEqual(["Success"]);
  await nodeOf(page, "a").getByText("Green tea").waitFor();
  await nodeOf(page, "a").getByRole("button", { name: "History ×1" }).click();
  await nodeOf(page, "a")
    .getByText(/tea:\s*0/)
    .waitFor();
  expect(await page.evaluate(() => [...(globalThis as unknown as { changed: Set<string> }).changed])).toEqual(
    [toCanvasNodeId("a")],
  );
});

test("on a task block by itself a press opens a list, and doesn't move the canvas", async () => {
  const page = await openTestPage("canvas-nodes");
  const path = "tasks/brew/task.zv.yaml";
  const files = { [path]: "inputs_def: [{handle: key, json_schema: {contentMediaType: zavik/secret}}]" };
  await page.evaluate((texts) => bench.open({ files: texts, taskBlock: "brew" }), files);
  await page.getByRole("combobox", { name: "key" }).click();
  await page.getByRole("option", { name: "OPENAI_API_KEY" }).click();
  const read = () => page.evaluate((own) => bench.readFile(own), `/app/workspace/${path}`);
  await expect.poll(read).toContain("OPENAI_API_KEY");
});
