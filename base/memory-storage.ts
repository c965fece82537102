/** The browser's storage for one test. */
export class MemoryStorage implements Storage {
  readonly texts: Map<string, string>;

  constructor(texts: Iterable<readonly [string, string]> = []) {
    this.texts = new Map(texts);
  }

  get length(): number {
    return this.texts.size;
  }

  key(index: number): string | null {
    // Places follow the order in which names were first set, and a removal moves the later ones
    // up: gather the names before removing them, as `storedKeys` does.
    return [...this.texts.keys()][index] ?? null;
  }

  getItem(key: string): string | null {
    return this.texts.get(key) ?? null;
  }

  setItem(key: string, text: string): void {
    this.texts.set(key, text);
  }

  removeItem(key: string): void {
    this.texts.delete(key);
  }

  clear(): void {
    this.texts.clear();
  }
}
