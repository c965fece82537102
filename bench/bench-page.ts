import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import path from "node:path";
import type { Page } from "playwright-core";
import { build } from "vite";
import type { DeploymentSettings } from "#/contracts/deployment";
import { joinPage, quitApp, startApp } from "#/test/start-app";

/**
 * Opens a page with one script, which is bundled as the program's pages are, in a window of the program. The page calls
 * what the script exports: `page.evaluate(() => bench.open(5000))`, with the script's functions under `bench`.
 */
export async function openBenchPage(
  script: string,
): Promise<{ readonly page: Page; readonly close: () => Promise<void> }> {
  mkdirSync("out/bench", { recursive: true });
  const folder = mkdtempSync(path.resolve("out/bench/page-"));
  const pages = path.join(folder, "built");
  const source = JSON.stringify(path.relative(folder, script));
  writeFileSync(
    path.join(folder, "index.html"),
    `<!doctype html><meta charset="utf-8" /><div id="root"></div>
    <script vite-ignore src="/deployment.js"></script>
    <script type="module">import * as bench from ${source}; globalThis.bench = bench;</script>`,
  );
  await build({
    configFile: path.resolve("vite.config.ts"),
    root: folder,
    logLevel: "warn",
    publicDir: path.resolve("pages/public"),
    build: { outDir: pages },
  });
  const userData = path.join(folder, "user-data");
  const settings = { endpoints: {}, watchedAddresses: [] } as unknown as DeploymentSettings;
  const shell = await startApp({ settings, userData, pages });
  return {
    page: await joinPage(userData),
    async close() {
      await quitApp(shell);
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
