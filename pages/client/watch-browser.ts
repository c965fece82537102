import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

const beatMs = 250;
/** So long the browser may leave a page without an answer within so long a time. */
const mostLateMs = 2000;
const spanMs = 10_000;

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/**
 * Tells when the browser itself has no time left. Frames that keep making other frames, or asking for the keyboard, do that
 * to it: the page still runs, and yet gets no click and no key any more. Nobody can tell which of them it is.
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
  let lateMs = 0;
  let beats = 0;
  return setInterval(() => {
    if (++beats % (spanMs / beatMs) === 0) lateMs = 0;
    if (document.hidden) return;
    if (isAsked) lateMs += beatMs;
    else {
      isAsked = true;
      // Any question will do that only the browser can answer.
      const answer = navigator.permissions.query({ name: "notifications" });
      void answer.catch(noop).finally(() => (isAsked = false));
    }
    if (lateMs <= mostLateMs) return;
    lateMs = 0;
    for (const listener of [...listeners]) listener();
  }, beatMs);
}
