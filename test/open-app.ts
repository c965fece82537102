import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { type Cloud, startCloud } from "#/cloud/start-cloud";
import type { ChromiumShell } from "#/host/shell/chromium";
import { joinPage, quitApp, startApp } from "./start-app";

export interface TestCloud extends Cloud {
  /** Sets what the cloud does wrong, as cloud/README.md lists it. */
  fault(name: string, settings: object): Promise<void>;
}

/** A cloud of the test's own, without any state. */
export async function startTestCloud(): Promise<TestCloud> {
  const cloud = await startCloud({ folder: temporaryFolder(), webPages: "out/page" });
  onTestFinished(() => cloud.close());
  return Object.assign(cloud, {
    async fault(name: string, settings: object) {
      const response = await fetch(`${cloud.controlURL}/faults/${name}`, {
        method: "POST",
        body: JSON.stringify(settings),
      });
      if (!response.ok) throw new Error(await response.text());
    },
  });
}

interface AppOptions {
  readonly cloud: Cloud;
  /** The folder of an earlier start, to find again what was stored there. */
  readonly userData?: string;
}

export interface OpenedApp {
  readonly page: Page;
  /** Tells what the host asked of the desktop, and answers its dialogs. */
  readonly shell: ChromiumShell;
  readonly userData: string;
  /** Quits as a user does. The end of the test does it too. */
  readonly quit: () => Promise<void>;
}

/** Opens the built application in a real window that nobody sees. */
export async function openApp({ cloud, userData = temporaryFolder() }: AppOptions): Promise<OpenedApp> {
  const shell = await startApp({ settings: cloud.settings, userData });
  const quit = () => quitApp(shell);
  onTestFinished(quit);
  return { page: await joinPage(userData), shell, userData, quit };
}

/** Starts the program again while it runs, as Windows and Linux do to open a link. It hands the link over and ends. */
export async function openLink({
  cloud: { settings },
  userData,
  link,
}: Required<AppOptions> & { link: string }): Promise<void> {
  await quitApp(await startApp({ settings, userData, argv: ["zavik-ai", link] }));
}

export function temporaryFolder(): string {
  const folder = mkdtempSync(path.join(tmpdir(), "zavik-ai-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}
