/** Rounds a duration, so that it can't tell one user from another: the longer, the coarser. */
export function bucketDuration(ms: number): number {
  if (!Number.isFinite(ms) || ms < 0) return 0;
  const step = ms < 1000 ? 50 : ms < 10_000 ? 200 : 1000;
  return Math.round(ms / step) * step;
}
