import type { BenchRow } from "./bench-row";

/** Makes what a step needs and answers the step itself, which alone is timed. */
type Prepare = () => () => unknown;

interface CompareOptions {
  readonly rounds: number;
  readonly bar: number;
  /** Compares the round that this share of them was quicker than. The quickest differ least on a busy machine. */
  readonly share?: number;
}

/**
 * Times ours against the baseline and answers the median of both. It takes them in turn, in a changing order, so that
 * they meet busy moments and collected garbage alike.
 */
export function compare(
  measure: string,
  ours: Prepare,
  baseline: Prepare,
  { rounds, bar, share = 0.5 }: CompareOptions,
): BenchRow {
  const times = new Map([ours, baseline].map((prepare) => [prepare, [] as number[]]));
  for (let round = 0; round < rounds; round++) {
    for (const prepare of Math.random() < 0.5 ? [ours, baseline] : [baseline, ours])
      times.get(prepare)!.push(time(prepare));
  }
  const [ownTime, baseTime] = [...times.values()].map((each) => quantile(each, share)) as [number, number];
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
  return quantile(values, 0.5);
}

function quantile(values: readonly number[], share: number): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * share)]!;
}
