import type { Page } from "playwright-core";
import { openBenchPage } from "./bench-page";
import type { BenchRow } from "./bench-row";
import type * as benchPage from "./canvas-page";
import { median } from "./compare";

declare const bench: typeof benchPage;

const rounds = 3;
/** What nearly every frame may take: two of the screen's own, or what the bare canvas takes on a busy machine. */
const frameMs = 34;

/** What a flow of 1,000 nodes and 1,500 links costs, beside as many boxes and lines on the bare canvas. */
export async function run(): Promise<BenchRow[]> {
  const { page, close } = await openBenchPage("bench/canvas-page.tsx");
  const opened: Record<benchPage.Kind, number[]> = { ours: [], baseline: [] };
  const moved: Record<benchPage.Kind, readonly Moves[]> = { ours: [], baseline: [] };
  for (let round = 0; round < rounds; round++) {
    for (const kind of ["baseline", "ours"] as const) {
      await page.reload();
      await page.waitForFunction(() => "bench" in globalThis);
      opened[kind].push(await page.evaluate((each) => bench.open(each), kind));
      moved[kind] = [...moved[kind], await moveAbout(page)];
    }
  }
  const redrawn = await page.evaluate(() => bench.tellRun());
  await close();
  return [
    {
      measure: "draw a flow of 1,000 nodes",
      ours: median(opened.ours),
      baseline: median(opened.baseline),
      unit: "ms",
      bar: 2,
    },
    ...Object.keys(moved.ours[0]!).map((move) => {
      const [ours, bare] = (["ours", "baseline"] as const).map((kind) =>
        median(moved[kind].map((each) => nearlyAll(each[move]!))),
      );
      const measure = `${move} in it, nearly each frame`;
      return { measure, ours: ours!, baseline: Math.max(frameMs, bare!), unit: "ms", bar: 1 };
    }),
    { measure: "nodes that a run event draws anew", ours: redrawn, baseline: 1, unit: "", bar: 1 },
  ];
}

/** How long each frame took, by what was done. */
type Moves = Readonly<Record<string, readonly number[]>>;

async function moveAbout(page: Page): Promise<Moves> {
  return {
    "drag a node": await page.evaluate(() => bench.drag()),
    "move about": await page.evaluate(() => bench.move("pan")),
    "zoom out": await page.evaluate(() => bench.move("zoomOut")),
    "move about far away": await page.evaluate(() => bench.move("pan")),
    "zoom in": await page.evaluate(() => bench.move("zoomIn")),
  };
}

/** What 95 % of some numbers don't exceed. */
function nearlyAll(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * 0.95)]!;
}
