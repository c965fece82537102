import { chromium, type Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { toCanvasNodeId } from "#/pages/designer/core/canvas-ids";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";

/** Waits until the window has heard of what others have done. It looks for that when it gets the user's attention. */
const expectSoon = <T>(page: Page, read: () => Promise<T>) =>
  expect.poll(async () => {
    await page.evaluate(() => dispatchEvent(new Event("focus")));
    return read();
  });

const titlesIn = (page: Page) =>
  page
    .locator(".react-flow__node header input")
    .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));

async function makeWorkflow(page: Page): Promise<void> {
  await button(page, "Workflow").click();
  await button(page, "New Workflow").click();
  await page.getByRole("textbox", { name: "Project name" }).fill("Morning mail");
  await page.keyboard.press("Enter");
  await button(page, "Create Block").click();
  await page.getByRole("textbox", { name: "Dir name" }).fill("mail");
  await page.keyboard.press("Enter");
  await page.getByRole("application").waitFor();
}

async function addValue(page: Page): Promise<void> {
  await button(page, "Add node").click();
  await page.getByRole("searchbox").fill("Value");
  await page.keyboard.press("Enter");
  const title = page.locator(`[data-id="${toCanvasNodeId("+value#1")}"] header input`);
  // A single click would move the node, which takes its place a moment after it has come.
  const begin = async () => {
    await title.dblclick({ force: true });
    return title.evaluate((field) => field === document.activeElement);
  };
  await expect.poll(begin).toBe(true);
}

test("two windows work at one workflow and lose nothing, not even when one of them deletes it", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  const { page: other } = await openApp({ cloud, user: "alex" });
  await makeWorkflow(page);
  await button(other, "Workflow").click();
  await expectSoon(other, () => other.getByRole("application").count()).toBe(1);

  // Both add a node of the same kind, and one still writes in it when the other's comes.
  await addValue(other);
  await other.keyboard.type("Subj");
  await addValue(page);
  await page.keyboard.type("Sender");
  await page.keyboard.press("Enter");
  await expectSoon(other, () => titlesIn(other)).toEqual(expect.arrayContaining(["Sender", "Subj"]));
  await other.keyboard.type("ect");
  await other.keyboard.press("Enter");
  await expectSoon(page, () => titlesIn(page)).toEqual(expect.arrayContaining(["Sender", "Subject"]));

  // Where both change the same, one stays, and the other can still be read.
  const sender = (window: Page) => window.locator('header input[value="Sender"]');
  for (const [window, title] of [
    [page, "Who wrote"],
    [other, "From whom"],
  ] as const) {
    await sender(window).dblclick({ force: true });
    await window.keyboard.press("Control+a");
    await window.keyboard.type(title);
    await window.keyboard.press("Enter");
  }
  const told = (window: Page) => window.getByRole("status").filter({ hasText: "Changed in two places" });
  await expectSoon(other, async () => (await told(other).count()) + (await told(page).count())).toBe(1);
  const [winner, loser] = (await told(other).count()) > 0 ? [other, page] : [page, other];
  const lost = winner === other ? "Who wrote" : "From whom";
  await told(winner).getByText(lost).waitFor();
  await told(winner).getByRole("button", { name: "Close" }).click();
  await told(winner).waitFor({ state: "detached" });
  await expectSoon(loser, () => titlesIn(loser)).not.toContain(lost);

  await button(page, "Details").click();
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  const keep = button(other, "Keep as New Workflow");
  await expectSoon(other, () => keep.count()).toBe(1);
  await other.reload(); // all of it is still there
  await keep.click();
  await keep.waitFor({ state: "hidden" });
  await other.reload();
  await expect.poll(() => titlesIn(other)).toContain("Subject");
});

test("what somebody types in one tab is still theirs after they have signed out in another", async () => {
  const { settings } = await startTestCloud();
  const browser = await chromium.launch({ executablePath: process.env["CHROMIUM"] ?? "chromium" });
  onTestFinished(() => browser.close());
  const context = await browser.newContext();
  const [page, other] = [await context.newPage(), await context.newPage()];
  await page.goto(`${settings.webAppURL}${routes.signIn}?redirect=${routes.chat}`);
  await makeWorkflow(page);
  await addValue(page);
  await page.keyboard.type("Sender");
  const address = page.url();
  await other.goto(settings.webAppURL);
  await button(other, "Alex Morgan").click();
  await other.getByRole("menuitem", { name: "Log Out" }).click();
  await button(page, "Login").waitFor();
  await context.request.post(`${settings.webAppURL}/sign-in`, { form: { uid: "alex" } });
  await page.goto(address);
  await expect.poll(() => titlesIn(page)).toContain("Sender");
});
