import { trackLifetime } from "#/base/leaks";
import type { Dispose } from "#/base/lifetime";

/** What the browser tells a page about its life. */
export interface PageSignals {
  /** The network is back, or the user looks at the page again. */
  onReturn(listener: () => void): Dispose;
  onLeave(listener: () => void): Dispose;
  /** Nobody sees the page any more. It may be about to go: this is the last that it hears for sure. */
  onHide(listener: () => void): Dispose;
  /** Whether somebody may be looking at the page while there is a network. */
  isActive(): boolean;
}

export const pageSignals: PageSignals = {
  onReturn(listener) {
    const whenVisible = () => {
      if (document.visibilityState === "visible") listener();
    };
    const stops = [listen("window", "online", listener), listen("document", "visibilitychange", whenVisible)];
    return () => stops.forEach((stop) => stop());
  },
  onLeave: (listener) => listen("window", "beforeunload", listener),
  onHide: (listener) =>
    listen("document", "visibilitychange", () => {
      if (document.visibilityState === "hidden") listener();
    }),
  isActive: () => globalThis.document?.visibilityState !== "hidden" && globalThis.navigator?.onLine !== false,
};

/** Like `onReturn`, and when the user turns to this window: it may have been in sight, beside the browser, all the time. */
export function onAttention(listener: () => void, signals: PageSignals = pageSignals): Dispose {
  const stops = [signals.onReturn(listener), listen("window", "focus", listener)];
  return () => stops.forEach((stop) => stop());
}

/** Hears nothing outside a page. */
function listen(target: "window" | "document", name: string, listener: () => void): Dispose {
  const source = (globalThis as { window?: EventTarget; document?: EventTarget })[target];
  source?.addEventListener(name, listener);
  const untrack = trackLifetime(`A listener to "${name}"`);
  return () => {
    untrack?.();
    source?.removeEventListener(name, listener);
  };
}
