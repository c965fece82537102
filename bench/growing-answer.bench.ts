/*
 * Drives the page of growing answers through all its kinds, five rounds each, and makes rows out
 * of the medians. Every measurement starts from a reloaded page, prepares it, and only then
 * records a browser trace while the answer grows. The total comes from the page's own clock, the
 * busy time and the longest task from the trace. Our mixed answer is measured against the bare
 * renderer and is itself the baseline for the single blocks.
 */
import type { Page } from "playwright-core";
import { openBenchPage } from "./bench-page";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";
import type * as benchPage from "./growing-answer-page";

/**
 * This global exists only in the page. The functions given to evaluate run there and can't reach
 * variables of this module, which is why the kind is handed over as an argument.
 */
declare const bench: typeof benchPage;

const rounds = 5;
/** Answers that are a single block. */
const blocks = ["code", "list", "paragraph", "table"] as const;
const kinds = ["ours", "baseline", ...blocks] as const;

/**
 * What an answer of 100 KB costs that comes in 400 pieces, beside a bare renderer for markdown that grows; and what one
 * long block costs, beside such an answer.
 */
export async function run(): Promise<BenchRow[]> {
  const opened = await openBenchPage("bench/growing-answer-page.tsx");
  const measured = new Map<benchPage.Kind, Measured[]>(kinds.map((kind) => [kind, []]));
  for (let round = 0; round < rounds; round++) {
    for (const kind of kinds) {
      await opened.page.reload();
      await opened.page.waitForFunction(() => "bench" in globalThis);
      await opened.page.evaluate((each) => bench.prepare(each), kind);
      measured.get(kind)!.push(await measure(opened.page, kind));
    }
  }
  await opened.close();

  // Takes the median of each field by itself, so the total and the longest task of a row may stem
  // from different rounds.
  const middle = (kind: benchPage.Kind, field: keyof Measured) =>
    median(measured.get(kind)!.map((each) => each[field]));
  const row = (name: string, field: keyof Measured, bar: number): BenchRow => ({
    measure: name,
    ours: middle("ours", field),
    baseline: middle("baseline", field),
    unit: "ms",
    bar,
  });
  return [
    row("an answer of 100 KB in 400 pieces", "total", 1.25),
    row("busy meanwhile", "busy", 1.25),
    row("its longest task", "longest", 1.5),
    ...blocks.map((kind) => ({
      measure: `busy with one long ${kind}, beside mixed text`,
      ours: middle(kind, "busy"),
      baseline: middle("ours", "busy"),
      unit: "ms" as const,
      bar: 2,
    })),
  ];
}

interface Measured {
  readonly total: number;
  /** What the page's own thread has worked. */
  readonly busy: number;
  readonly longest: number;
}

async function measure(page: Page, kind: benchPage.Kind): Promise<Measured> {
  const browser = page.context().browser()!;
  // The timeline category brings the tasks, and the metadata brings the names of the threads,
  // without which the tasks couldn't be told apart.
  await browser.startTracing(page, { categories: ["disabled-by-default-devtools.timeline", "__metadata"] });
  const total = await page.evaluate((each) => bench.grow(each), kind);
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  const threads = traceEvents.filter(({ args }) => args["name"] === "CrRendererMain");
  // Thread ids are compared together with process ids, as they may repeat between processes.
  // Durations come in microseconds: 2,500 becomes 2.5 ms. A task without one counts as 0.
  const tasks = traceEvents.flatMap(({ name, pid, tid, dur = 0 }) =>
    name === "RunTask" && threads.some((thread) => thread.pid === pid && thread.tid === tid)
      ? dur / 1000
      : [],
  );
  return { total, busy: tasks.reduce((sum, each) => sum + each, 0), longest: Math.max(...tasks) };
}

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** In microseconds. */
  readonly dur?: number;
  readonly args: Readonly<Record<string, unknown>>;
}
