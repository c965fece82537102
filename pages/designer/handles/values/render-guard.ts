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
    const message = `Reconciler loop too much on ${type}`;
    if (this.#isStopped) return message;
    const now = this.#now();
    if (now - this.#start > windowLength) {
      this.#start = now;
      this.#count = 0;
    }
    if (++this.#count <= limit) return undefined;
    this.#isStopped = true;
    console.error(`[handles] ${message}`);
    return message;
  }
}
