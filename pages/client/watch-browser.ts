import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

const beatMs = 250;
/**
 * So late the browser may be within so long a time. An answer counts by how late it is at each beat: one of a second ends
 * documents, while a few of half a second do not.
 */
const mostLateMs = 2000;
const spanMs = 10_000;

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;
let wasHeldUp = false;

/** Tells whether documents have left the browser no time since the page began. Others may do the same. */
export const wasBrowserHeldUp = () => wasHeldUp;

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
  let askedAt = 0;
  let hasAnswered = false;
  let lateMs = 0;
  let beats = 0;
  let lastBeat = performance.now();
  const ask = () => {
    isAsked = true;
    askedAt = performance.now();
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
    else if (hasAnswered && isOnTime) lateMs += now - askedAt;
    if (lateMs <= mostLateMs) return;
    lateMs = 0;
    wasHeldUp = true;
    for (const listener of [...listeners]) listener();
  }, beatMs);
}
