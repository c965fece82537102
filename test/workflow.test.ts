/*
 * Builds a workflow with pointer and keys, runs it, changes it, and carries a step over to a
 * second project through the clipboard. The locators made at the start are looked up afresh at
 * each use, so `node("value")` and `valueField` find the step in whichever project is open. The
 * run panel is used three times: without a link to the output, with one, and after the value has
 * changed.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";
import { typingField } from "./typing-field";

const button = (place: Page | Locator, name: string) =>
  place.getByRole("button", { name, exact: true }).first();
/**
 * Handle ids are matched by a part of them, and the side is needed too, as a node can have a
 * source and a target of similar names.
 */
const dot = (node: Locator, handle: string, side: "source" | "target") =>
  node.locator(`.react-flow__handle.${side}[data-handleid*="${handle}"]`);

/** By pointer, as people do it. */
async function connect(page: Page, from: Locator, to: Locator): Promise<void> {
  // hover() moves the real pointer to the middle of the element, so the press and the release
  // happen on the two dots and the canvas sees a drag.
  await from.hover();
  await page.mouse.down();
  await to.hover();
  await page.mouse.up();
}

test("from an empty project to a result: nodes are added, connected, run and found again", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("cloud-tasks", { seconds: 0 });
  const { page } = await openApp({ cloud, user: "alex" });
  await page.setViewportSize({ width: 1700, height: 950 });
  await button(page, "Workflow").click();
  await button(page, "New Workflow").click();
  await typingField(page).pressSequentially("Tea time");
  await page.keyboard.press("Enter");
  await button(page, "Create Block").click();
  await typingField(page).press("Enter"); // it has a name already
  const canvas = page.getByRole("application");
  // Matches by a part of the id and can therefore find several nodes; the count of pasted steps
  // further down relies on that.
  const node = (id: string) => canvas.locator(`.react-flow__node[data-id*="${id}"]`);
  const panel = page.getByRole("complementary", { name: "Run" });
  await button(page, "Run").click();
  await typingField(page).fill("Oslo");
  // Oslo without quotes isn't JSON, and the panel answers with the quoted form, which is then
  // entered.
  await panel.getByText('"Oslo"', { exact: false }).waitFor();
  await typingField(page).fill('"Oslo"');
  await button(panel, "Run").click();
  await panel.getByText("The run has ended without a result").waitFor(); // nothing leads to the output
  await button(panel, "Close").click();
  await button(page, "Expand").click();
  await page.getByRole("region", { name: "Shared Blocks" }).getByText("tea-time").waitFor();

  await canvas.locator(".react-flow__pane").click({ button: "right", position: { x: 300, y: 500 } });
  await page.getByRole("menuitem", { name: "Add node" }).click();
  await typingField(page).pressSequentially("Value");
  await page.keyboard.press("Enter");
  await node("value").waitFor();
  await button(page, "optimize layout").click();
  await node("value").getByRole("button", { name: "Drop or" }).click();
  await node("value").getByRole("button", { name: "Type: any" }).click();
  await page.getByRole("menuitemcheckbox", { name: "String", exact: true }).click();
  await node("value").getByText("<unset>").click();
  await typingField(page).pressSequentially("two cups");
  await page.keyboard.press("Enter");
  // From the source dot of the value to the target dot of the output. This is the link whose
  // absence left the first run without a result.
  await connect(page, dot(node("value"), "value", "source"), dot(node("output"), "output", "target"));
  await canvas.locator(".react-flow__edge").waitFor();
  await node("input").getByRole("checkbox", { name: "Nullable" }).check();

  await button(page, "Run").click();
  await button(panel, "Run").click();
  await panel.getByText("two cups").waitFor();

  // A value that others use can still be changed, and the next run knows it.
  const valueField = node("value").getByRole("textbox", { name: "value" }).last();
  await valueField.fill("three cups");
  await page.keyboard.press("Enter");
  // After a run the panel shows the result, so the inputs have to be brought back before it can be
  // run again.
  await panel.getByRole("tab", { name: "Inputs" }).click();
  await button(panel, "Run").click();
  await panel.getByText("three cups").waitFor();

  await page.reload();
  // The link is drawn from what was stored, so its return shows that the changes were saved.
  await canvas.locator(".react-flow__edge").waitFor();
  // Text that is chosen elsewhere isn't what people copy from the canvas.
  await page.getByRole("heading", { name: "Shared Blocks" }).selectText();
  // Clicking inside the node brings the keys back to the canvas while the heading's text had been
  // selected. Select all and copy must then take the nodes, not that text.
  await node("value").getByText("Handles").click();
  await page.keyboard.press("ControlOrMeta+a");
  await page.keyboard.press("ControlOrMeta+c");
  await page.getByText(/copied/i).waitFor();
  await button(page, "New Workflow").click();
  await typingField(page).pressSequentially("Coffee");
  await page.keyboard.press("Enter");
  await button(page.getByRole("region", { name: "Shared Blocks" }), "Create").click();
  await typingField(page).pressSequentially("roast");
  await page.keyboard.press("Enter");
  await node("input").waitFor();
  // A click on the empty canvas gives it the keys; otherwise the paste could go elsewhere.
  await canvas.locator(".react-flow__pane").click({ position: { x: 300, y: 600 } });
  await page.keyboard.press("ControlOrMeta+v");
  // This project had no such step before, so the field can only come from the paste, and it must
  // bring its changed value along.
  await expect.poll(() => valueField.inputValue()).toBe("three cups");
  await canvas.locator(".react-flow__pane").click({ button: "right", position: { x: 300, y: 600 } });
  await page.getByRole("menuitem", { name: "Paste" }).click();
  // Pasting from the menu adds a second step beside the first, which must not be replaced.
  await expect.poll(() => node("value").count()).toBe(2);

  await button(page, "Add node").click();
  await typingField(page).pressSequentially("weather");
  // Enter takes what the menu offers, so the search has to have found the block before the key is
  // pressed.
  await page.getByRole("menuitem", { name: "Forecast" }).waitFor();
  await page.keyboard.press("Enter");
  await canvas.getByTitle("Forecast #1").first().waitFor({ state: "attached" });
});
