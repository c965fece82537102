/*
 * Measures in nine rounds how long a node with 500 handles takes to open and how long a key in it
 * takes, for the designer's rows and for the bare controls. Both kinds run in every round, each on
 * a reloaded page, and the rows compare their medians.
 */
import { openBenchPage } from "./bench-page";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";
import type * as benchPage from "./handle-rows-page";

declare const bench: typeof benchPage;

const rounds = 9;

/** What a node with 500 inputs costs, beside the same controls with nothing behind them. */
export async function run(): Promise<BenchRow[]> {
  const { page, close } = await openBenchPage("bench/handle-rows-page.tsx");
  const measured: Record<benchPage.Kind, { readonly open: number; readonly key: number }[]> = {
    ours: [],
    baseline: [],
  };
  for (let round = 0; round < rounds; round++) {
    for (const kind of ["ours", "baseline"] as const) {
      await page.reload();
      await page.waitForFunction(() => "bench" in globalThis);
      const open = await page.evaluate((each) => bench.open(each), kind);
      // The key is typed into the node that was just opened, so this has to follow the opening
      // without a reload.
      measured[kind].push({ open, key: await page.evaluate(() => bench.type()) });
    }
  }
  await close();
  const row = (measure: string, field: "open" | "key", bar: number): BenchRow => ({
    measure,
    ours: median(measured.ours.map((each) => each[field])),
    baseline: median(measured.baseline.map((each) => each[field])),
    unit: "ms",
    bar,
  });
  return [row("open a node with 500 inputs", "open", 1.5), row("a key in one of them", "key", 3)];
}
