export interface Row {
  /** Tells the rows of a list apart. */
  readonly key: string;
}

/** Rows counted from where the list starts: the first one is 0, and `to` is the first beyond the range. */
export interface RowRange {
  readonly from: number;
  readonly to: number;
}

/** The edge at which a list starts: its reader begins there, and all is measured from it. */
export type ListStart = "top" | "bottom";

/** How high the rows of a long list are: as they were when they were last drawn, or else a guess. */
export class RowHeights {
  readonly #measured = new Map<string, number>();
  /** It never changes, for with it would move all that lies beyond the rows that were never drawn. */
  readonly #guess: number;
  readonly #start: ListStart;

  constructor(guess: number, start: ListStart) {
    this.#guess = guess;
    this.#start = start;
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

  /** The rows that lie between two distances from the start of the list. */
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

  /** Where a row stands, or -1. */
  placeOf(rows: readonly Row[], key: string): number {
    const index = rows.findIndex((row) => row.key === key);
    return index < 0 ? index : this.#indexOf(rows, index);
  }

  /** By how many places a range of rows has moved, judged by the middle one of those that are still there. */
  wayOf(former: readonly Row[], rows: readonly Row[], { from, to }: RowRange): number {
    const middle = Math.floor((from + to) / 2);
    for (let step = 0; step <= to - from; step++) {
      const place = middle + (step % 2 === 0 ? step / 2 : -(step + 1) / 2);
      const row = former[this.#indexOf(former, place)];
      const next = row ? this.placeOf(rows, row.key) : -1;
      if (next >= 0) return next - place;
    }
    return 0;
  }

  /** The rows of a range, from above to below. */
  slice<Item extends Row>(rows: readonly Item[], { from, to }: RowRange): readonly Item[] {
    return this.#start === "top" ? rows.slice(from, to) : rows.slice(rows.length - to, rows.length - from);
  }

  #heightAt(rows: readonly Row[], place: number): number {
    return this.#measured.get(rows[this.#indexOf(rows, place)]!.key) ?? this.#guess;
  }

  /** Leads from a place to an index, and back. */
  #indexOf(rows: readonly Row[], place: number): number {
    return this.#start === "top" ? place : rows.length - 1 - place;
  }
}
