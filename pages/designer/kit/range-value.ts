export interface ValueRange {
  readonly min?: number | undefined;
  readonly max?: number | undefined;
  readonly step?: number | undefined;
}

/** Writes a number with as many decimals as its step has, and with two where it steps in whole numbers. */
export function formatStepNumber(value: number, step = 0): string {
  const decimals = String(step).split(".")[1]?.length ?? 2;
  return value.toFixed(decimals);
}

/** The nearest number that the range allows. */
export function fitRange(value: number, { min = 0, max = Infinity, step = 0 }: ValueRange): number {
  const stepped = step > 0 ? Math.round(value / step) * step : value;
  return Number(formatStepNumber(Math.min(Math.max(stepped, min), max), step));
}

/** How much of the range lies below the value, between 0 and 1. */
export function rangeProgress(value: number, min = 0, max = Infinity): number {
  return Math.min(Math.max((value - min) / (max - min), 0), 1) || 0;
}
