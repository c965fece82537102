import type { Disposable } from "./lifetime";

/** Aborts what has given no sign of life for too long. */
export class SilenceLimit implements Disposable {
  readonly #ms: number;
  readonly #aborter = new AbortController();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(ms: number) {
    this.#ms = ms;
    this.hear();
  }

  get signal(): AbortSignal {
    return this.#aborter.signal;
  }

  /** Takes note of a sign of life. */
  hear(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#aborter.abort(), this.#ms);
  }

  dispose(): void {
    clearTimeout(this.#timer);
  }
}
