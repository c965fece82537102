import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import type { DeploymentSettings } from "#/contracts/deployment";
import { joinPage, quitApp, startApp } from "./start-app";

declare const loadPage: (name: string) => Promise<void>;

let window: Promise<Page> | undefined;
const closing: (() => unknown)[] = [];

/** The end of each test file calls it. */
export async function closeTestPage(): Promise<void> {
  for (let close; (close = closing.pop());) await close();
  window = undefined;
}

/** Opens a part of the pages without the program around it, for one test. The tests of a file share the window. */
export async function openTestPage(name: string): Promise<Page> {
  const isFirst = !window;
  const page = await (window ??= openWindow());
  if (!isFirst) {
    const browser = await page.context().newCDPSession(page);
    const { origin } = new URL(page.url());
    await browser.send("Storage.clearDataForOrigin", { origin, storageTypes: "all" });
    await browser.detach();
    await page.mouse.move(0, 0);
    await page.reload();
  }
  await page.waitForFunction(() => "loadPage" in globalThis);
  await page.evaluate((own) => loadPage(own), name);
  return page;
}

async function openWindow(): Promise<Page> {
  // Only the first test that needs it finds anything to build.
  const env = { ...process.env, NODE_ENV: "production" };
  const building = spawn(process.execPath, ["scripts/build.mjs", "test-pages"], { env, stdio: "inherit" });
  const [status] = await once(building, "exit");
  if (status !== 0) throw new Error("The pages for tests can't be built");

  const userData = mkdtempSync(path.join(tmpdir(), "zavik-ai-"));
  closing.push(() => rmSync(userData, { recursive: true, force: true }));
  const settings = { endpoints: {}, watchedAddresses: [] } as unknown as DeploymentSettings;
  const shell = await startApp({ settings, userData, pages: "out/test-pages" });
  closing.push(() => quitApp(shell));
  return joinPage(userData);
}
