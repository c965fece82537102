import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { ipcChannel } from "#/channel/ipc-protocol";
import { updateServiceId } from "#/contracts/host/updates";
import { routes } from "#/pages/client/routes";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";

const pages = [
  ["New Chat", routes.chat],
  ["Skills", routes.skills],
  ["Gallery", routes.gallery],
  ["Connect Agent", routes.imageGuide],
] as const;

const arrivesAt = (page: Page, path: string) => expect.poll(() => new URL(page.url()).pathname).toBe(path);

test("every page opens by click and by keyboard, in a wide window and in a narrow one", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });

  for (const [name, path] of pages) {
    await button(page, name).click();
    await page.locator("[aria-current=page]", { hasText: name }).waitFor();
    await arrivesAt(page, path);
  }
  await button(page, "New Chat").focus();
  for (const [name, path] of pages.slice(1)) {
    await page.keyboard.press("Tab");
    await page.keyboard.press("Enter");
    await page.locator("[aria-current=page]", { hasText: name }).waitFor();
    await arrivesAt(page, path);
  }

  const navigation = page.getByRole("navigation");
  await button(page, "Collapse").click();
  await navigation.waitFor({ state: "hidden" });
  await button(page, "Expand").press("Enter");
  await navigation.waitFor();

  await button(page, "Alex Morgan").press("Enter");
  await page.locator("[role=menu]:focus-within").waitFor();
  await page.keyboard.type("Settings");
  await page.keyboard.press("Enter");
  await arrivesAt(page, routes.settings);
  await navigation.waitFor({ state: "hidden" });
  await button(page, "Back to chat").press("Enter");
  await navigation.waitFor();
  await arrivesAt(page, routes.imageGuide);

  await page.setViewportSize({ width: 900, height: 700 });
  await navigation.waitFor({ state: "detached" });
  await button(page, "Expand").press("Enter");
  await navigation.waitFor();
  await page.keyboard.press("Escape");
  await navigation.waitFor({ state: "detached" });
  // The focus is back where it was.
  await page.keyboard.press("Enter");
  await button(page, "Gallery").click();
  await navigation.waitFor({ state: "detached" });
  await arrivesAt(page, routes.gallery);
});

test("a new version waits in the top bar for a restart", async () => {
  const { page, shell } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  await button(page, "New Chat").waitFor();
  const tell = (status: string) => {
    const frame = { event: "statusChanged", data: { status } };
    shell.channel.send(shell.windows()[0]!.id, ipcChannel, updateServiceId, frame);
  };
  tell("downloaded");
  await button(page, "Update").waitFor();
  tell("checking");
  await button(page, "Alex Morgan").click();
  await page.getByRole("menuitem", { name: "Settings (Update available)" }).waitFor();
  tell("not-available");
  await button(page, "Update").waitFor({ state: "detached" });
});
