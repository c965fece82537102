import { readFileSync } from "node:fs";
import path from "node:path";
import { chromium, type Page } from "playwright-core";
import type { DeploymentSettings } from "#/contracts/deployment";
import { ChromiumShell } from "#/host/shell/chromium";
import { startHost } from "#/host/start-host";

/** What a browser needs for its start is mostly processes, and parts of it that our pages never meet. */
const quickStart = [
  "--in-process-gpu",
  "--disable-extensions",
  "--disable-component-extensions-with-background-pages",
  "--disable-default-apps",
  "--disable-breakpad",
  "--disable-crash-reporter",
  "--disable-client-side-phishing-detection",
  "--disable-domain-reliability",
  "--host-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE *.localhost", // a network may take half a minute to say so
];

interface StartOptions {
  readonly settings: DeploymentSettings;
  readonly userData: string;
  readonly argv?: readonly string[];
  /** The folder of the pages, if not the program's own. */
  readonly pages?: string;
  /** Runs when the window is there and still empty. */
  readonly beforePage?: () => Promise<void>;
  /** More of the browser's own switches. */
  readonly switches?: readonly string[] | undefined;
}

/** Starts the built program in a real window that nobody sees. */
export async function startApp({
  settings,
  userData,
  argv = ["zavik-ai"],
  pages = "out/page",
  beforePage,
  switches = [],
}: StartOptions): Promise<ChromiumShell> {
  const shell = new ChromiumShell({
    pages: { name: "zavik-ai", folder: pages, settings },
    program: process.env["CHROMIUM"] ?? "chromium",
    version: "0.0.0",
    userDataPath: userData,
    resourcesPath: "host/icons",
    argv,
    headless: true,
    debuggingPort: 0,
    switches: [...quickStart, ...switches],
  });
  shell.desktop.dialogFolder = userData;
  const createWindow = shell.createWindow.bind(shell);
  shell.createWindow = async (options) => {
    const window = await createWindow(options);
    await beforePage?.();
    return window;
  };
  try {
    await startHost(shell, { bridgeScript: "out/host/bridge-chromium.js", settings, isDevelopment: false });
    return shell;
  } catch (error) {
    await quitApp(shell);
    throw error;
  }
}

/** Joins the page of a started program. */
export async function joinPage(userData: string): Promise<Page> {
  const port = readFileSync(path.join(userData, "chromium/DevToolsActivePort"), "utf8").split("\n")[0];
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { isLocal: true });
  return browser.contexts()[0]!.pages()[0]!;
}

export async function quitApp(shell: ChromiumShell): Promise<void> {
  shell.app.quit();
  await shell.end();
}
