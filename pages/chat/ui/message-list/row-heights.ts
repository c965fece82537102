export interface Row {
  /** Tells the rows of a list apart. */
  readonly key: string;
}

/** Rows counted from the end of the list, where it grows: the last one is 0, and `to` is the first beyond the range. */
export interface RowRange {
  readonly from: number;
  readonly to: number;
}

/** How high the rows of a long list are: as they were when they were last drawn, or else a guess. */
export class RowHeights {
  readonly #measured = new Map<string, number>();
  /** It never changes, for with it would move all that lies beyond the rows that were never drawn. */
  readonly #guess: number;

  constructor(guess: number) {
    this.#guess = guess;
  }

  set(key: string, height: number): void {
    this.#measured.set(key, height);
  }

  /** How much room rows take. */
  sum(rows: readonly Row[], { from, to }: RowRange): number {
    let sum = 0;
    for (let place = from; place < to; place++) sum += this.#heightAt(rows, place);
    return sum;
  }

  /** The rows that lie between two distances from the end of the list. */
  between(rows: readonly Row[], near: number, far: number): RowRange {
    let passed = 0;
    let from = 0;
    while (from < rows.length && passed + this.#heightAt(rows, from) <= near) {
      passed += this.#heightAt(rows, from++);
    }
    let to = from;
    while (to < rows.length && passed < far) passed += this.#heightAt(rows, to++);
    return { from, to };
  }

  #heightAt(rows: readonly Row[], place: number): number {
    return this.#measured.get(rows[rows.length - 1 - place]!.key) ?? this.#guess;
  }
}
