/** Of the texts that grow at the same time, as those of many helpers do, each takes little, and all together hold the page up. */
const longestMs = 50;

let begunAt: number | undefined;

/** Tells whether the texts that are drawn in one go have taken so long that the next one has to wait. */
export function isTurnOver(): boolean {
  const now = performance.now();
  begunAt ??= now;
  return now - begunAt > longestMs;
}

/** To be told when they stand on the page. */
export function endTurn(): void {
  begunAt = undefined;
}
