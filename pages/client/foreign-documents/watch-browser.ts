import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

/** Nobody feels a shorter wait. */
const beatMs = 200;
/** After so many beats one that was missed is forgotten. A document that costs the window less time may stay. */
const beatsPerMiss = 25;

/** What documents can hold up while the page itself runs. A beat is missed in which it didn't answer. */
interface Watched {
  readonly ask: () => Promise<unknown>;
  readonly mostMissed: number;
}

/** Any question will do that only the browser can answer. One that takes a second ends documents, while half a second may happen. */
const browser: Watched = { ask: () => navigator.permissions.query({ name: "notifications" }), mostMissed: 4 };

/**
 * What the window shows. All that lies in it is put together in one place: where a document is hard to draw, nothing new is
 * seen of the page either. A film, a game or a chart misses no beat, even where no graphics card helps. One with much to prepare
 * may take a second at its start.
 */
const drawing: Watched = { ask: () => new Promise(requestAnimationFrame), mostMissed: 8 };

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
  const questions = [new Question(browser), new Question(drawing)];
  let lastBeat = performance.now();
  return setInterval(() => {
    const now = performance.now();
    // A machine that is too busy, or has slept, holds up the page as well, and no document is to blame.
    const isOnTime = now - lastBeat < 1.5 * beatMs;
    lastBeat = now;
    const missed = questions.filter((each) => each.hasMissedTooMuch(isOnTime && !document.hidden));
    if (missed.length === 0) return;
    wasHeldUp = true;
    for (const listener of [...listeners]) listener();
  }, beatMs);
}

class Question {
  readonly #watched: Watched;
  #isOpen = false;
  /** One that never was tells nothing. */
  #wasAnswered = false;
  #missed = 0;

  constructor(watched: Watched) {
    this.#watched = watched;
    this.#ask(); // while the first document has yet to load
  }

  #ask(): void {
    this.#isOpen = true;
    void this.#watched
      .ask()
      .catch(noop)
      .finally(() => {
        this.#isOpen = false;
        this.#wasAnswered = true;
      });
  }

  /** Takes whether a miss counts. */
  hasMissedTooMuch(counts: boolean): boolean {
    this.#missed = Math.max(0, this.#missed - 1 / beatsPerMiss);
    if (!this.#isOpen) this.#ask();
    else if (this.#wasAnswered && counts) this.#missed++;
    if (this.#missed <= this.#watched.mostMissed) return false;
    this.#missed = 0;
    return true;
  }
}
