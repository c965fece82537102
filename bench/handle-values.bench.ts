import { openBenchPage } from "./bench-page";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";
import type * as benchPage from "./handle-values-page";

declare const bench: typeof benchPage;

// On a busy machine, fewer of them say little.
const rounds = 25;
const kinds = ["ours", "baseline"] as const;

/** What the stores behind the editors of 500 handles cost, beside the same fields without them. */
export async function run(): Promise<BenchRow[]> {
  const { page, close } = await openBenchPage("bench/handle-values-page.tsx");
  const opened = { ours: [] as number[], baseline: [] as number[] };
  const typed = { ours: [] as number[], baseline: [] as number[] };
  for (let round = 0; round < rounds; round++) {
    for (const kind of kinds) {
      await page.reload();
      await page.waitForFunction(() => "bench" in globalThis);
      opened[kind].push(await page.evaluate((each) => bench.open(each), kind));
      typed[kind].push(await page.evaluate(() => bench.type()));
    }
  }
  await close();
  const row = (measure: string, times: typeof opened): BenchRow => ({
    measure,
    ours: median(times.ours),
    baseline: median(times.baseline),
    unit: "ms",
    bar: 1.5,
  });
  return [row("open the values of 500 handles", opened), row("a key in one of them", typed)];
}
