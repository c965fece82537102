/** A moment at which something was asked of the service. */
export type Asked = number;

/**
 * Knows what has changed here since the service was asked for something: of that the answer is out of date, and ours
 * stays.
 */
export class LocalChanges {
  #count = 0;
  readonly #changedAt = new Map<string, Asked>();

  /** Call it before the question, and give the result to `isNewer` when the answer is there. */
  ask(): Asked {
    return this.#count;
  }

  note(key: string): void {
    this.#changedAt.set(key, ++this.#count);
  }

  /** No answer brings this back. */
  noteRemoval(key: string): void {
    this.#changedAt.set(key, Infinity);
  }

  isNewer(key: string, asked: Asked): boolean {
    return (this.#changedAt.get(key) ?? 0) > asked;
  }
}
