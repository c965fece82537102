import type { Disposable } from "./lifetime";

/** Overlapping requests of which only the newest may answer: each run aborts the one before it. */
export class LatestRequest implements Disposable {
  #running: AbortController | undefined;
  #disposed = false;

  /**
   * Makes a request and hands its answer to `take`, unless a newer run, `cancel` or `dispose` came in between; then the
   * request's failure is nobody's concern either. Tells whether the answer was taken.
   */
  async run<T>(request: (signal: AbortSignal) => Promise<T>, take: (answer: T) => void): Promise<boolean> {
    if (this.#disposed) return false;
    this.cancel();
    const own = (this.#running = new AbortController());
    let answer: T;
    try {
      answer = await request(own.signal);
    } catch (error) {
      if (own.signal.aborted) return false;
      throw error;
    }
    if (own.signal.aborted) return false;
    take(answer);
    return true;
  }

  cancel(): void {
    this.#running?.abort();
  }

  dispose(): void {
    this.#disposed = true;
    this.cancel();
  }
}
