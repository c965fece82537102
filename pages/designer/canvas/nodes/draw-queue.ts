import type { Readable } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";

/** How long the view must have stood still. */
const restMs = 80;

type Draw = () => void;

/** Draws what has come into sight, one thing after the other, and nothing while the view moves. */
export class DrawQueue {
  readonly #viewport$: Readable<unknown>;
  readonly #waiting = new Set<Draw>();
  #unfollow: Dispose = noop;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(viewport$: Readable<unknown>) {
    this.#viewport$ = viewport$;
  }

  /** Answers how to leave the queue. */
  add(draw: Draw): Dispose {
    if (this.#waiting.size === 0) {
      this.#unfollow = this.#viewport$.subscribe(() => this.#drawIn(restMs));
      this.#drawIn(0);
    }
    this.#waiting.add(draw);
    return () => {
      if (this.#waiting.delete(draw) && this.#waiting.size === 0) this.#stop();
    };
  }

  #drawIn(delay: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      const [draw] = this.#waiting;
      if (draw) this.#waiting.delete(draw);
      if (this.#waiting.size > 0) this.#drawIn(0);
      else this.#stop();
      draw?.();
    }, delay);
  }

  #stop(): void {
    clearTimeout(this.#timer);
    this.#unfollow();
  }
}
