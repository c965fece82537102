const windowLength = 500;
const limit = 1000;

/** Stops one view that is drawn without end, because two stores answer each other, before it freezes the page. */
export class RenderGuard {
  readonly #now: () => number;
  #start = -Infinity;
  #count = 0;
  #isStopped = false;

  constructor(now = () => performance.now()) {
    this.#now = now;
  }

  /** Counts a drawing. Answers what to say in place of the view once it has been stopped. */
  count(type: string): string | undefined {
    if (!this.#isStopped && ++this.#count <= limit) return undefined;
    const message = `Reconciler loop too much on ${type}`;
    if (this.#isStopped) return message;
    // Hundreds of values are drawn at once, so that only a view that is drawn often looks at the clock.
    const now = this.#now();
    this.#isStopped = now - this.#start <= windowLength;
    this.#start = now;
    this.#count = 1;
    if (!this.#isStopped) return undefined;
    console.error(`[handles] ${message}`);
    return message;
  }
}
