import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { ChromiumShell } from "#/host/shell/chromium";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";
import { say } from "./say";

test("an answer that stopped for want of credits goes on once some are bought", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  await cloud.fault("billing", { credits: 0, charges: 0 });
  const { page, shell } = await openApp({ cloud, user: "alex" });
  await say(page, "How do I make a good cup of tea?");
  await page.getByText("Your current balance is not enough").waitFor();

  await button(page, "Add credits").click();
  await page.getByRole("radio", { name: "$20" }).click();
  await button(page, "Add $20").click();
  await button(page, "I completed checkout").click();
  await page.getByText("No new credits yet").waitFor();
  await pay(shell, "/checkout/");
  await comeBack(page);
  await page.getByText("Credits are available now.").waitFor();
  await button(page, "Send").click(); // the question has come back
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await button(page, "Stop").waitFor({ state: "detached" }); // it is charged at its end

  // What was paid is what is missing.
  await page.getByRole("button", { name: /^Credits \$\d/ }).click();
  await button(page, "View details").click();
  const tile = (name: string) =>
    page.getByRole("region", { name: "Billing summary" }).getByText(name).locator("..");
  await expect.poll(() => tile("Calls").innerText()).toMatch(/^Calls\n1\n/);
  const [left, spent] = await Promise.all(
    ["Available credits", "Period spend"].map(async (name) =>
      Number(/\$([\d.]+)/.exec(await tile(name).innerText())![1]),
    ),
  );
  expect(left! + spent!).toBeCloseTo(20, 1);

  await cloud.fault("billing", { charges: 10_000 });
  await button(page, "Refresh").click();
  await expect.poll(() => tile("Calls").innerText()).toMatch(/^Calls\n10,000\n/);
  expect(await tile("Period spend").innerText()).toContain("$0.2k");
  await button(page, "Back to chat").click();
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
});

test("a plan is bought once, changed and cancelled", async () => {
  const cloud = await startTestCloud();
  const { page, shell } = await openApp({ cloud, user: "alex" });
  // Nobody knows yet whether there is a plan already.
  await cloud.fault("answer", { path: "/api/user/subscriptions", times: 1000, status: 503 });
  await page.reload();
  await page.getByRole("button", { name: /^Credits \$15\.65/ }).click();
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("button", { name: "Refresh" }).first().waitFor();
  expect(await button(page, "Subscribe to Pro").count()).toBe(0);
  await cloud.fault("answer", { times: 0 });
  await dialog.getByRole("button", { name: "Refresh" }).first().click();

  await button(page, "Subscribe to Pro").click();
  await pay(shell, "/subscriptions/page");
  await comeBack(page);
  await dialog.getByText("$37.65").waitFor();
  expect(await button(page, "Current plan").isDisabled()).toBe(true);

  await button(page, "Manage plan").click();
  await pay(shell, "/portal/", { plan: "ai_max" });
  await comeBack(page);
  await dialog.getByText("$158").waitFor();
  await pay(shell, "/portal/", { plan: "" });
  await comeBack(page);
  await dialog.getByText("Your Max will be automatically cancelled on").waitFor();
});

/** Does what the user does on the payment page that has just been opened. */
async function pay(shell: ChromiumShell, path: string, form: Record<string, string> = {}): Promise<void> {
  const opened = () => shell.desktop.calls.findLast(([name]) => name === "openExternal")?.[1] as string;
  await expect.poll(opened).toContain(path);
  const answer = await fetch(opened(), { method: "POST", body: new URLSearchParams(form) });
  expect(answer.status).toBe(200);
}

/** The window gets the keyboard again. */
async function comeBack(page: Page): Promise<void> {
  await page.evaluate(() => void dispatchEvent(new Event("focus")));
}
