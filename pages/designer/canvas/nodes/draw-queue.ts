import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

/** How long the view must have stood still. */
const restMs = 80;

interface DrawQueueOptions<Item> {
  /** Tells whenever something else may be in sight, until the answer is called. */
  readonly followView: (onMove: () => void) => Dispose;
  readonly isInSight: (item: Item) => boolean;
}

/** Draws what has come into sight, one thing after the other. While the view moves, it draws nothing, and doesn't look. */
export class DrawQueue<Item> {
  readonly #options: DrawQueueOptions<Item>;
  readonly #waiting = new Map<Item, () => void>();
  #unfollow: Dispose = noop;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: DrawQueueOptions<Item>) {
    this.#options = options;
  }

  /** Answers how to leave the queue. */
  add(item: Item, draw: () => void): Dispose {
    if (this.#waiting.size === 0) this.#unfollow = this.#options.followView(() => this.#lookIn(restMs));
    this.#waiting.set(item, draw);
    this.#lookIn(0);
    return () => {
      if (this.#waiting.delete(item)) this.#stopWhenEmpty();
    };
  }

  #lookIn(delay: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(
      () => this.#draw([...this.#waiting.keys()].filter(this.#options.isInSight)),
      delay,
    );
  }

  #draw([item, ...others]: readonly Item[]): void {
    if (item === undefined) return;
    this.#timer = setTimeout(() => this.#draw(others), 0);
    const draw = this.#waiting.get(item);
    this.#waiting.delete(item);
    this.#stopWhenEmpty();
    draw?.();
  }

  #stopWhenEmpty(): void {
    if (this.#waiting.size > 0) return;
    clearTimeout(this.#timer);
    this.#unfollow();
  }
}
