import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

const beatMs = 250;
/** So long the browser may leave a page without an answer within so long a time. */
const mostLateMs = 2000;
const spanMs = 10_000;

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/**
 * Tells when the browser itself has no time left. Frames that keep making other frames, or faults that it notes, do that to
 * it: the page still runs, and yet what it asks of services comes seconds late. Nobody can tell which of them it is.
 */
export function watchBrowser(onOverrun: () => void): Dispose {
  const listener = () => onOverrun();
  listeners.add(listener);
  timer ??= beginWatch();
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}

function beginWatch() {
  let isAsked = false;
  let hasAnswered = false;
  let lateMs = 0;
  let beats = 0;
  let lastBeat = performance.now();
  const ask = () => {
    isAsked = true;
    // Any question will do that only the browser can answer. One that never does tells nothing.
    const answer = navigator.permissions.query({ name: "notifications" });
    void answer.catch(noop).finally(() => {
      isAsked = false;
      hasAnswered = true;
    });
  };
  ask(); // while the first document has yet to load
  return setInterval(() => {
    const now = performance.now();
    // A machine that is too busy, or has slept, holds up the page as well, and no document is to blame.
    const isOnTime = now - lastBeat < 2 * beatMs;
    lastBeat = now;
    if (++beats % (spanMs / beatMs) === 0) lateMs = 0;
    if (document.hidden) return;
    if (!isAsked) ask();
    else if (hasAnswered && isOnTime) lateMs += beatMs;
    if (lateMs <= mostLateMs) return;
    lateMs = 0;
    for (const listener of [...listeners]) listener();
  }, beatMs);
}
