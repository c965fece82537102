import type { Dispose } from "#/base/lifetime";

const beatMs = 100;
/** So long a page may be held up within so long a time. */
const mostLostMs = 1000;
const spanMs = 10_000;

/**
 * Tells when a frame's messages hold the page up. Nobody reads those of a site, but even to receive them takes time, as much
 * as the site likes.
 */
export function watchMessages(frame: HTMLIFrameElement, onFlood: () => void): Dispose {
  let hasHeard = false;
  let lostMs = 0;
  let lastBeat = performance.now();
  let spanBegan = lastBeat;
  const hear = ({ source }: MessageEvent) => {
    hasHeard ||= isWithin(source as Window | null, frame.contentWindow);
  };
  const beat = () => {
    const now = performance.now();
    if (now - spanBegan > spanMs) [spanBegan, lostMs] = [now, 0];
    // A page that nobody sees gets few beats anyway.
    if (hasHeard && !document.hidden) lostMs += now - lastBeat - beatMs;
    [lastBeat, hasHeard] = [now, false];
    if (lostMs > mostLostMs) onFlood();
  };
  addEventListener("message", hear);
  const timer = setInterval(beat, beatMs);
  return () => {
    removeEventListener("message", hear);
    clearInterval(timer);
  };
}

/** Tells whether a message comes from a window or one of the frames in it. */
export function isWithin(source: Window | null, window: Window | null): boolean {
  for (let frame = source; frame; frame = frame.parent === frame ? null : frame.parent) {
    if (frame === window) return true;
  }
  return false;
}
