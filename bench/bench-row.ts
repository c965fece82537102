/** One measurement of ours against a bare baseline, taken in turn in the same run. */
export interface BenchRow {
  readonly measure: string;
  readonly ours: number;
  readonly baseline: number;
  readonly unit: string;
  /** How many times the baseline ours may be. */
  readonly bar: number;
}
