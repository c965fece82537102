import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { gzipSync } from "node:zlib";
import { startCloud } from "#/cloud/start-cloud";
import type { DeploymentSettings } from "#/contracts/deployment";
import { joinPage, quitApp, startApp } from "#/test/start-app";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";

const rounds = 9;
const ownPages = "out/page";

/** What a new user waits for: the sign-in page, beside the same window with an empty page. */
export async function run(): Promise<BenchRow[]> {
  const folder = mkdtempSync(path.join(tmpdir(), "zavik-ai-bench-"));
  const emptyPage = path.join(folder, "empty-page");
  mkdirSync(emptyPage);
  writeFileSync(path.join(emptyPage, "index.html"), "<!doctype html><title>Empty</title>.");
  const cloud = await startCloud({ folder: path.join(folder, "cloud") });
  const ours: Start[] = [];
  const baseline: Start[] = [];
  for (let round = 0; round < rounds; round++) {
    ours.push(await start(ownPages, path.join(folder, `ours-${round}`), cloud.settings));
    baseline.push(await start(emptyPage, path.join(folder, `baseline-${round}`), cloud.settings));
  }
  await cloud.close();
  rmSync(folder, { recursive: true, force: true });

  const time = (starts: readonly Start[]) => median(starts.map(({ ms }) => ms));
  const bytes = ours[0]!.files.map((file) => gzipSync(readFileSync(ownPages + file)).length);
  const kilobytes = bytes.reduce((sum, length) => sum + length, 0) / 1000;
  return [
    { measure: "start to the sign-in page", ours: time(ours), baseline: time(baseline), unit: "ms", bar: 2 },
    { measure: "compressed script and style for it", ours: kilobytes, baseline: 300, unit: "kB", bar: 1 },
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
    const paint = await new Promise<PerformanceEntry>((resolve) => {
      new PerformanceObserver((list) => {
        for (const entry of list.getEntriesByName("first-contentful-paint")) resolve(entry);
      }).observe({ type: "paint", buffered: true });
    });
    const loaded = performance
      .getEntriesByType("resource")
      .filter((entry) => entry.startTime < paint.startTime);
    const paths = loaded.map(({ name }) => new URL(name).pathname);
    return {
      paintedAt: performance.timeOrigin + paint.startTime,
      files: paths.filter((name) => /^\/assets\/.*\.(js|css)$/.test(name)),
    };
  });
  await quitApp(shell);
  return { ms: paintedAt - startedAt, files };
}
