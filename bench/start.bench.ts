/*
 * Starts the program nine times with its own pages and nine times with an empty one, and compares
 * the medians of the time until the first paint. It also weighs the scripts and styles that the
 * sign-in page and the browser's sign-in tab ask for, compressed, against fixed limits in
 * kilobytes. All starts share one cloud, which has to stay up until the tab is measured too.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { gzipSync } from "node:zlib";
import { startCloud } from "#/cloud/start-cloud";
import type { DeploymentSettings } from "#/contracts/deployment";
import { routes } from "#/pages/client/routes";
import { joinPage, quitApp, startApp } from "#/test/start-app";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";

const rounds = 9;
const ownPages = "out/page";
/**
 * Keeps scripts and styles under /assets/ and drops the rest, such as pictures, fonts and calls to
 * services.
 */
const isOfPage = (name: string) => /^\/assets\/.*\.(js|css)$/.test(name);

/** What a new user waits for: the sign-in page, beside the same window with an empty page; then the browser's tab. */
export async function run(): Promise<BenchRow[]> {
  const folder = mkdtempSync(path.join(tmpdir(), "zavik-ai-bench-"));
  const emptyPage = path.join(folder, "empty-page");
  mkdirSync(emptyPage);
  // The dot matters: without any content there is no first contentful paint, and start would wait
  // forever.
  writeFileSync(path.join(emptyPage, "index.html"), "<!doctype html><title>Empty</title>.");
  const cloud = await startCloud({ folder: path.join(folder, "cloud"), webPages: ownPages });
  const ours: Start[] = [];
  const baseline: Start[] = [];
  for (let round = 0; round < rounds; round++) {
    // A user folder of its own makes each start that of a new user. Taking turns spreads a slow
    // spell of the machine over both sides.
    ours.push(await start(ownPages, path.join(folder, `ours-${round}`), cloud.settings));
    baseline.push(await start(emptyPage, path.join(folder, `baseline-${round}`), cloud.settings));
  }
  const signInTab = await filesOfSignInTab(path.join(folder, "browser"), cloud.settings);
  await cloud.close();
  rmSync(folder, { recursive: true, force: true });

  const time = (starts: readonly Start[]) => median(starts.map(({ ms }) => ms));
  const weight = (measure: string, files: readonly string[], baseline: number): BenchRow => {
    // The paths begin with a slash, so they can be appended to the folder as they are. Each file
    // is compressed by itself, and a kilobyte is 1,000 bytes.
    const bytes = files.map((file) => gzipSync(readFileSync(ownPages + file)).length);
    const kilobytes = bytes.reduce((sum, length) => sum + length, 0) / 1000;
    return { measure, ours: kilobytes, baseline, unit: "kB", bar: 1 };
  };
  return [
    { measure: "start to the sign-in page", ours: time(ours), baseline: time(baseline), unit: "ms", bar: 2 },
    weight("compressed script and style for it", ours[0]!.files, 300),
    weight("the same for the browser's sign-in tab", signInTab, 130),
  ];
}

interface Start {
  readonly ms: number;
  /** What the page had loaded by then. */
  readonly files: readonly string[];
}

/** Starts the program until something is painted. That is the sign-in page, and it can be used at once. */
async function start(pages: string, userData: string, settings: DeploymentSettings): Promise<Start> {
  const startedAt = Date.now();
  const shell = await startApp({ settings, userData, pages });
  const page = await joinPage(userData);
  const { paintedAt, files } = await page.evaluate(async () => {
    // The paint may be over before this code gets into the page; buffered makes the observer
    // report it all the same.
    const paint = await new Promise<PerformanceEntry>((resolve) => {
      new PerformanceObserver((list) => {
        for (const entry of list.getEntriesByName("first-contentful-paint")) resolve(entry);
      }).observe({ type: "paint", buffered: true });
    });
    // Counts only what began to load before the paint. What the page fetches later doesn't delay
    // it.
    const loaded = performance
      .getEntriesByType("resource")
      .filter((entry) => entry.startTime < paint.startTime);
    const paths = loaded.map(({ name }) => new URL(name).pathname);
    return {
      paintedAt: performance.timeOrigin + paint.startTime,
      files: paths,
    };
  });
  await quitApp(shell);
  // Both times are milliseconds of the wall clock, so they can be subtracted across processes.
  // Started at 1,000, with a page origin of 1,400 and a paint 250 later, it took 650 ms.
  return { ms: paintedAt - startedAt, files: files.filter(isOfPage) };
}

/** What the tab has loaded in which the browser hands its user over to the program. */
async function filesOfSignInTab(userData: string, settings: DeploymentSettings): Promise<string[]> {
  const shell = await startApp({ settings, userData });
  const tab = await (await joinPage(userData)).context().browser()!.newPage();
  const files: string[] = [];
  // Listens before the tab goes anywhere, so that the first requests are counted too. A file
  // requested twice is listed twice.
  tab.on("request", (request) => files.push(new URL(request.url()).pathname));
  await tab.goto(`${settings.webAppURL}${routes.signIn}?redirect=${routes.launcher}`);
  await tab.getByText("Signed in as").waitFor();
  await quitApp(shell);
  return files.filter(isOfPage);
}
