import type { Disposable, Dispose } from "#/base/lifetime";

/** Calls back when the screen is about to be drawn. The answer calls it off. */
export type RequestFrame = (callback: () => void) => Dispose;

/** A hidden window draws nothing, but what arrives there must not pile up. */
const longestWaitMs = 250;

const nextFrame: RequestFrame = (callback) => {
  const stop = () => {
    clearTimeout(timer);
    if (frame !== undefined) cancelAnimationFrame(frame);
  };
  const run = () => {
    stop();
    callback();
  };
  const timer = setTimeout(run, longestWaitMs);
  // Absent outside a page.
  const frame = globalThis.requestAnimationFrame?.(run) as number | undefined;
  return stop;
};

/** Hands over what has come since the last frame, all at once, so that many arrivals make one change on the screen. */
export class FrameQueue<Item> implements Disposable {
  readonly #take: (items: readonly Item[]) => void;
  readonly #requestFrame: RequestFrame;
  #items: Item[] = [];
  #stop: Dispose | undefined;

  constructor(take: (items: readonly Item[]) => void, requestFrame = nextFrame) {
    this.#take = take;
    this.#requestFrame = requestFrame;
  }

  push(item: Item): void {
    this.#items.push(item);
    this.#stop ??= this.#requestFrame(() => this.flush());
  }

  /** Hands over at once, for whoever needs everything that has come. */
  flush(): void {
    this.#stop?.();
    this.#stop = undefined;
    const items = this.#items;
    this.#items = [];
    if (items.length > 0) this.#take(items);
  }

  dispose(): void {
    this.flush();
  }
}
