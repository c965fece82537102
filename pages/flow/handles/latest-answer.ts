import { cell, type Readable } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { Disposable } from "#/base/lifetime";

/**
 * The answer to a question that changes all the time: asks once at a time, always for the newest, and shows the former
 * answer meanwhile.
 */
export class LatestAnswer<Question, Answer> implements Disposable {
  /** Nothing while there is no question. */
  readonly answer$: Readable<Answer | undefined>;

  readonly #find: (question: Question) => Promise<Answer>;
  readonly #answer$ = cell<Answer | undefined>(undefined, equalData);
  #question: Question | undefined;
  #isAsking = false;
  #isDisposed = false;

  constructor(find: (question: Question) => Promise<Answer>) {
    this.answer$ = this.#answer$;
    this.#find = find;
  }

  dispose(): void {
    this.#isDisposed = true;
  }

  /** Takes the place of the former question. */
  ask(question: Question | undefined): void {
    this.#question = question;
    if (!this.#isAsking) void this.#follow();
  }

  async #follow(): Promise<void> {
    this.#isAsking = true;
    let asked: Question | undefined;
    do {
      // Whoever makes a question often makes several at once.
      await Promise.resolve();
      if (this.#isDisposed) return;
      asked = this.#question;
      try {
        const answer = asked === undefined ? undefined : await this.#find(asked);
        if (!this.#isDisposed) this.#answer$.set(answer);
      } catch (error) {
        console.warn("[LatestAnswer] a question found no answer", error);
      }
    } while (asked !== this.#question);
    this.#isAsking = false;
  }
}
