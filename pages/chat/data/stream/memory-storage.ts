/** The browser's storage for one test. */
export class MemoryStorage implements Storage {
  readonly #texts: Map<string, string>;

  constructor(texts: Iterable<readonly [string, string]> = []) {
    this.#texts = new Map(texts);
  }

  get length(): number {
    return this.#texts.size;
  }

  /** What a page finds that begins now, whatever this one still writes. */
  copy(): MemoryStorage {
    return new MemoryStorage(this.#texts);
  }

  keys(): Iterable<string> {
    return this.#texts.keys();
  }

  key(index: number): string | null {
    return [...this.#texts.keys()][index] ?? null;
  }

  getItem(key: string): string | null {
    return this.#texts.get(key) ?? null;
  }

  setItem(key: string, text: string): void {
    this.#texts.set(key, text);
  }

  removeItem(key: string): void {
    this.#texts.delete(key);
  }

  clear(): void {
    this.#texts.clear();
  }
}
