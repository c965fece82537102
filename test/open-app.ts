import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { chromium, type Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { type Cloud, startCloud } from "#/cloud/start-cloud";
import { ChromiumShell } from "#/host/shell/chromium";
import { startHost } from "#/host/start-host";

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
  const shell = await start(cloud, userData);
  const port = readFileSync(path.join(userData, "chromium/DevToolsActivePort"), "utf8").split("\n")[0];
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { isLocal: true });
  const page = browser.contexts()[0]!.pages()[0]!;
  return { page, shell, userData, quit: () => quit(shell) };
}

/** Starts the program again while it runs, as Windows and Linux do to open a link. It hands the link over and ends. */
export async function openLink({
  cloud,
  userData,
  link,
}: Required<AppOptions> & { link: string }): Promise<void> {
  await quit(await start(cloud, userData, ["zavik-ai", link]));
}

async function start(
  { settings }: Cloud,
  userDataPath: string,
  argv: readonly string[] = ["zavik-ai"],
): Promise<ChromiumShell> {
  const shell = new ChromiumShell({
    pages: { name: "zavik-ai", folder: "out/page", settings },
    program: process.env["CHROMIUM"] ?? "chromium",
    version: "0.0.0",
    userDataPath,
    resourcesPath: ".",
    argv,
    headless: true,
    debuggingPort: 0,
  });
  shell.desktop.dialogFolder = userDataPath;
  onTestFinished(() => quit(shell));
  await startHost(shell, {
    bridgeScript: "out/host/bridge-chromium.js",
    settings,
    isDevelopment: false,
  });
  return shell;
}

async function quit(shell: ChromiumShell): Promise<void> {
  shell.app.quit();
  await shell.end();
}

export function temporaryFolder(): string {
  const folder = mkdtempSync(path.join(tmpdir(), "zavik-ai-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}
