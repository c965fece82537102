import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { type Cloud, startCloud } from "#/cloud/start-cloud";
import type { DeploymentSettings } from "#/contracts/deployment";
import { joinPage, quitApp, startApp } from "#/test/start-app";

interface OpenedForUser {
  readonly page: Page;
  readonly cloud: Cloud;
  readonly close: () => Promise<void>;
}

/**
 * Opens the program's window over a cloud of its own, and signs a user in. `prepare` fills the user's account, and may
 * answer other settings for the window.
 */
export async function openForUser(
  prepare: (cloud: Cloud) => Promise<DeploymentSettings | void> = async () => {},
): Promise<OpenedForUser> {
  const folder = mkdtempSync(path.join(tmpdir(), "zavik-ai-bench-"));
  const cloud = await startCloud({ folder: path.join(folder, "cloud"), webPages: "out/page" });
  const settings = (await prepare(cloud)) ?? cloud.settings;
  const userData = path.join(folder, "user");
  const shell = await startApp({ settings, userData });
  const page = await joinPage(userData);
  await page.getByRole("button", { name: "Login / Register" }).click();
  await page.getByRole("navigation").waitFor();
  return {
    page,
    cloud,
    async close() {
      await quitApp(shell);
      await cloud.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
