/** So many rows take a sixth of a second to draw. */
const mostRows = 250;

/** Whoever unfolds more after so long does it on purpose. */
const pauseMs = 1000;

/** Tells which parts of the values of a node unfold by themselves: not all of thousands at once, however they nest. */
export class RowRoom {
  readonly #now: () => number;
  #left = mostRows;
  #lastTaken = 0;

  constructor(now: () => number = () => performance.now()) {
    this.#now = now;
  }

  /** Answers whether so many rows may unfold now. */
  take(rows: number): boolean {
    const now = this.#now();
    if (now - this.#lastTaken > pauseMs) this.#left = mostRows;
    this.#lastTaken = now;
    if (rows > this.#left) return false;
    this.#left -= rows;
    return true;
  }
}
