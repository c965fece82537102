import type { BenchRow } from "./bench-row";

/** Makes what a step needs and answers the step itself, which alone is timed. */
type Prepare = () => () => unknown;

/**
 * Times ours against the baseline and answers the median of both. It takes them in turn, in a changing order, so that
 * they meet busy moments and collected garbage alike.
 */
export function compare(
  measure: string,
  ours: Prepare,
  baseline: Prepare,
  { rounds, bar }: { readonly rounds: number; readonly bar: number },
): BenchRow {
  const times = new Map([ours, baseline].map((prepare) => [prepare, [] as number[]]));
  for (let round = 0; round < rounds; round++) {
    for (const prepare of Math.random() < 0.5 ? [ours, baseline] : [baseline, ours])
      times.get(prepare)!.push(time(prepare));
  }
  const [ownTime, baseTime] = [...times.values()].map(median) as [number, number];
  return { measure, ours: ownTime, baseline: baseTime, unit: "ms", bar };
}

function time(prepare: Prepare): number {
  const step = prepare();
  const start = performance.now();
  step();
  return performance.now() - start;
}

/** The middle one of some numbers. */
export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;
}
