import { cell, type Readable } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { Disposable, Dispose } from "#/base/lifetime";

/**
 * Follows the answer to a question that changes all the time: asks once at a time, always for the newest, and shows the
 * former answer meanwhile.
 */
export class LatestAnswer<Question, Answer> implements Disposable {
  /** Nothing while there is no question. */
  readonly answer$: Readable<Answer | undefined>;

  readonly #question$: Readable<Question | undefined>;
  readonly #ask: (question: Question) => Promise<Answer>;
  readonly #answer$ = cell<Answer | undefined>(undefined, equalData);
  readonly #stop: Dispose;
  #isAsking = false;
  #isDisposed = false;

  constructor(question$: Readable<Question | undefined>, ask: (question: Question) => Promise<Answer>) {
    this.answer$ = this.#answer$;
    this.#question$ = question$;
    this.#ask = ask;
    this.#stop = question$.subscribe(() => void this.#follow());
    void this.#follow();
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#stop();
  }

  async #follow(): Promise<void> {
    if (this.#isAsking) return;
    this.#isAsking = true;
    let asked: Question | undefined;
    do {
      // Whoever makes a question often makes several at once.
      await Promise.resolve();
      if (this.#isDisposed) return;
      asked = this.#question$.peek();
      try {
        const answer = asked === undefined ? undefined : await this.#ask(asked);
        if (!this.#isDisposed) this.#answer$.set(answer);
      } catch (error) {
        console.warn("[LatestAnswer] a question found no answer", error);
      }
    } while (asked !== this.#question$.peek());
    this.#isAsking = false;
  }
}
