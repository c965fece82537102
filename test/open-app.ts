import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import type { Cloud } from "#/cloud/start-cloud";
import { startTestCloud as startPlainCloud, temporaryFolder, type TestCloud } from "#/cloud/test-cloud";
import type { ChromiumShell } from "#/host/shell/chromium";
import { joinPage, quitApp, startApp } from "./start-app";

/** A cloud that also has the pages for a browser. */
export const startTestCloud = (): Promise<TestCloud> => startPlainCloud(undefined, "out/page");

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
