/*
 * Times how long a talk takes to open, to grow by pieces and to answer keys, for two kinds of view
 * of the same conversation. One page serves the whole run, and each talk is measured in five
 * rounds, with both kinds in every round. The page does the measuring through its global bench;
 * this side only drives it and makes medians of the results.
 */
import type { Page } from "playwright-core";
import { openBenchPage } from "./bench-page";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";
import type * as benchPage from "./long-conversation-page";

declare const bench: typeof benchPage;

const rounds = 5;
const kinds = ["ours", "baseline"] as const;

const talks = ["5,000 messages", "200 pictures"] as const;

/** What a long conversation costs, beside a bare virtual list with plain markdown. */
export async function run(): Promise<BenchRow[]> {
  const { page, close } = await openBenchPage("bench/long-conversation-page.tsx");
  const rows: BenchRow[] = [];
  for (const talk of talks) rows.push(...(await measureTalk(page, talk)));
  await close();
  return rows;
}

async function measureTalk(page: Page, talk: (typeof talks)[number]): Promise<BenchRow[]> {
  const measured = { ours: [] as Measured[], baseline: [] as Measured[] };
  for (let round = 0; round < rounds; round++) {
    for (const kind of kinds) {
      // A reload throws away the view, and with it the page's globals, so the next line has to
      // wait for bench to be there again.
      await page.reload();
      await page.waitForFunction(() => "bench" in globalThis);
      const opened = await page.evaluate(([each, said]) => bench.open(each, said), [kind, talk] as const);
      await page.locator("textarea").focus();
      // Not awaited here, because the keys must be typed while the answer grows. Its result is
      // collected once the typing has ended.
      const growing = page.evaluate(() => bench.grow());
      await page.keyboard.type("What else is there to say?", { delay: 40 });
      const { pieces, keys } = await growing;
      measured[kind].push({ ...opened, piece: nearlyAll(pieces), key: nearlyAll(keys) });
    }
  }

  const row = (measure: string, field: keyof Measured): BenchRow => {
    const [ours, baseline] = kinds.map((kind) => median(measured[kind].map((each) => each[field])));
    return { measure, ours: ours!, baseline: baseline!, unit: "ms", bar: 1.5 };
  };
  return [
    row(`open ${talk}`, "ms"),
    { ...row("elements then", "elements"), baseline: 3000, unit: "", bar: 1 },
    row("a piece of an answer in them, until it is shown", "piece"),
    row("a key in the sender meanwhile", "key"),
  ];
}

interface Measured {
  readonly ms: number;
  readonly elements: number;
  readonly piece: number;
  readonly key: number;
}

/** What 95 % of some numbers don't exceed. */
function nearlyAll(values: readonly number[]): number {
  // Of 10 values it takes index 9, the largest; of 30 it takes index 28, the second largest. An
  // empty list gives undefined.
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * 0.95)]!;
}
