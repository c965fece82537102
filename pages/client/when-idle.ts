import type { Dispose } from "#/base/lifetime";

/** Does something once the page has time for it, or in Safari, which doesn't tell that, a moment later. */
export function whenIdle(callback: () => void): Dispose {
  if ("requestIdleCallback" in globalThis) {
    const request = requestIdleCallback(callback);
    return () => cancelIdleCallback(request);
  }
  const timer = setTimeout(callback, 50);
  return () => clearTimeout(timer);
}
