import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

const beatMs = 250;
const spanMs = 10_000;

/** What documents can hold up while the page itself runs. */
interface Watched {
  readonly ask: () => Promise<unknown>;
  /** So late it may be within the span. An answer counts by how late it is at each beat. */
  readonly mostLateMs: number;
}

/** Any question will do that only the browser can answer. One of a second ends documents, while a few of half a second do not. */
const browser: Watched = {
  ask: () => navigator.permissions.query({ name: "notifications" }),
  mostLateMs: 2000,
};

/** What the window shows: nothing new comes while documents leave the graphics card no time. Large pictures take a second, too. */
const drawing: Watched = {
  ask: () => new Promise(requestAnimationFrame),
  mostLateMs: 10_000,
};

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
  const watched = [new Lateness(browser), new Lateness(drawing)];
  let beats = 0;
  let lastBeat = performance.now();
  return setInterval(() => {
    const now = performance.now();
    // A machine that is too busy, or has slept, holds up the page as well, and no document is to blame.
    const isOnTime = now - lastBeat < 2 * beatMs;
    lastBeat = now;
    if (++beats % (spanMs / beatMs) === 0) for (const each of watched) each.forget();
    const late = watched.filter((each) => each.isTooLate(now, isOnTime));
    if (late.length === 0) return;
    for (const each of late) each.forget();
    wasHeldUp = true;
    for (const listener of [...listeners]) listener();
  }, beatMs);
}

class Lateness {
  readonly #watched: Watched;
  #isAsked = false;
  #askedAt = 0;
  /** One that never does tells nothing. */
  #hasAnswered = false;
  #lateMs = 0;

  constructor(watched: Watched) {
    this.#watched = watched;
    this.#ask(); // while the first document has yet to load
  }

  #ask(): void {
    this.#isAsked = true;
    this.#askedAt = performance.now();
    void this.#watched
      .ask()
      .catch(noop)
      .finally(() => {
        this.#isAsked = false;
        this.#hasAnswered = true;
      });
  }

  forget(): void {
    this.#lateMs = 0;
  }

  isTooLate(now: number, isOnTime: boolean): boolean {
    if (document.hidden) this.#askedAt = now; // nothing is drawn then
    else if (!this.#isAsked) this.#ask();
    else if (this.#hasAnswered && isOnTime) this.#lateMs += now - this.#askedAt;
    return this.#lateMs > this.#watched.mostLateMs;
  }
}
