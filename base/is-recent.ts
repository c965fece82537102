/** Whether something was less than `forMs` ago. What seems still to come was long ago: the clock has been set back since. */
export function isRecent(time: number, forMs: number, now = Date.now()): boolean {
  return Math.abs(now - time) < forMs;
}
