/** A value that may be missing, where the missing one must not be mistaken for a value such as null. */
export class Option<T> {
  static readonly none: Option<never> = new Option<never>([]);

  static some<T>(value: T): Option<T> {
    return new Option([value]);
  }

  readonly #held: readonly T[];

  private constructor(held: readonly T[]) {
    this.#held = held;
  }

  get isSome(): boolean {
    return this.#held.length > 0;
  }

  map<Result>(change: (value: T) => Result): Option<Result> {
    return this.isSome ? Option.some(change(this.unwrap())) : Option.none;
  }

  /** None when the test fails. */
  filter(test: (value: T) => boolean): Option<T> {
    return this.isSome && test(this.unwrap()) ? this : Option.none;
  }

  /** The value; fails when there is none. */
  unwrap(): T {
    if (!this.isSome) throw new Error("This option holds no value");
    return this.#held[0] as T;
  }

  unwrapOr(): T | undefined;
  unwrapOr<Fallback>(fallback: Fallback): T | Fallback;
  unwrapOr(fallback?: unknown): unknown {
    return this.isSome ? this.unwrap() : fallback;
  }
}
