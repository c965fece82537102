import { readlinkSync } from "node:fs";
import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import type { Cloud } from "#/cloud/start-cloud";
import { startTestCloud as startPlainCloud, temporaryFolder, type TestCloud } from "#/cloud/test-cloud";
import { signInTo } from "#/cloud/test-sign-in";
import type { ChromiumShell } from "#/host/shell/chromium";
import { joinPage, quitApp, startApp } from "./start-app";

/** A cloud that also has the pages for a browser. */
export const startTestCloud = (): Promise<TestCloud> => startPlainCloud(undefined, "out/page");

interface AppOptions {
  readonly cloud: Cloud;
  /** The folder of an earlier start, to find again what was stored there. */
  readonly userData?: string;
  /** Who is signed in already. How one signs in is a test of its own, and takes three more pages. */
  readonly user?: string;
  readonly switches?: readonly string[];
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
export async function openApp({
  cloud,
  userData = temporaryFolder(),
  user,
  switches,
}: AppOptions): Promise<OpenedApp> {
  let page!: Page;
  const beforePage = async () => {
    page = await joinPage(userData);
    if (user) await addCookies(page, cloud, user);
  };
  const shell = await startApp({ settings: cloud.settings, userData, beforePage, switches });
  const quit = () => quitApp(shell);
  onTestFinished(quit);
  return { page, shell, userData, quit };
}

/** Ends the browser as a crash does: it has no time to write anything down. */
export async function killApp({ userData, quit }: OpenedApp): Promise<void> {
  const lock = readlinkSync(`${userData}/chromium/SingletonLock`);
  process.kill(Number(lock.split("-").at(-1)), "SIGKILL");
  await quit();
}

/** Signs a user in while the window is open. */
export async function signIn(page: Page, cloud: Cloud, uid: string): Promise<void> {
  await addCookies(page, cloud, uid);
  await page.reload();
}

/** Gives the window the cookies that a browser gets when the user signs in. */
async function addCookies(page: Page, { settings }: Cloud, uid: string): Promise<void> {
  const cookies = (await signInTo(settings.webAppURL, uid)).split("; ").map((cookie) => {
    const [name, value] = cookie.split("=") as [string, string];
    const expires = Date.now() / 1000 + 3600; // otherwise they would go with the window
    return { name, value, domain: "127.0.0.1", path: "/", expires, secure: true, sameSite: "None" as const };
  });
  await page.context().addCookies(cookies);
}

/** Starts the program again while it runs, as Windows and Linux do to open a link. It hands the link over and ends. */
export async function openLink({
  cloud: { settings },
  userData,
  link,
}: Required<Pick<AppOptions, "cloud" | "userData">> & { link: string }): Promise<void> {
  await quitApp(await startApp({ settings, userData, argv: ["zavik-ai", link] }));
}
