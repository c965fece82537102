import type { Dispose } from "#/base/lifetime";

/** Of the texts that grow at the same time, as those of many helpers do, each takes little, and all together hold the page up. */
const longestMs = 50;

let begunAt: number | undefined;

/** Nor is more than this drawn for the first time in one go, in letters of plain words: an answer can have a hundred texts. */
const mostAtOnce = 40_000;

let drawn = 0;

/** Tells whether the texts that are drawn in one go have taken so long that the next one has to wait. */
export function isTurnOver(): boolean {
  const now = performance.now();
  begunAt ??= now;
  return now - begunAt > longestMs;
}

/** Tells whether a text that nobody has seen yet has to wait, since those before it are much already. */
export function isTurnFull(weight: number): boolean {
  const isFull = drawn > 0 && drawn + weight > mostAtOnce;
  if (!isFull) drawn += weight;
  return isFull;
}

/** To be told when they stand on the page. */
export function endTurn(): void {
  begunAt = undefined;
  drawn = 0;
}

/** In a window that nobody sees there are no frames. */
const longestFrameMs = 100;

/**
 * Does something once the page has shown what was drawn before, or later. Texts out of sight are laid out when it does,
 * all that came since the last frame in one go.
 */
export function afterFrame(callback: () => void, restMs: number): Dispose {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const after = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(callback, ms);
  };
  after(restMs + longestFrameMs);
  const frame = requestAnimationFrame(() => after(restMs));
  return () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  };
}
