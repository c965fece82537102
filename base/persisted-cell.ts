import { Cell, type Equal } from "./cell";
import { pageStorage } from "./page-storage";

/** The part of the browser's storage that a persisted cell needs. */
export type TextStorage = Pick<Storage, "getItem" | "setItem" | "removeItem">;

interface PersistedCellOptions<T> {
  readonly key: string;
  /** The value for the stored text, or for none. */
  readonly read: (text: string | null) => T;
  /** The text to store; nothing removes the key. */
  readonly write: (value: T) => string | undefined;
  readonly equal?: Equal<T>;
  readonly storage?: TextStorage;
}

/** A cell that starts from its stored text and stores every change. Where storing fails, it lives on in memory. */
export function persistedCell<T>(options: PersistedCellOptions<T>): PersistedCell<T> {
  return new PersistedCell(options);
}

export class PersistedCell<T> extends Cell<T> {
  readonly #options: PersistedCellOptions<T>;
  readonly #storage: TextStorage | undefined;

  constructor(options: PersistedCellOptions<T>) {
    const storage = options.storage ?? pageStorage("localStorage");
    super(options.read(storage?.getItem(options.key) ?? null), options.equal);
    this.#options = options;
    this.#storage = storage;
  }

  /** What is stored now: another window may have changed it since. */
  readStored(): T {
    const text = this.#storage?.getItem(this.#options.key);
    return text ? this.#options.read(text) : this.peek();
  }

  protected override write(next: T): void {
    super.write(next);
    const { key, write } = this.#options;
    try {
      const text = write(next);
      if (text === undefined) this.#storage?.removeItem(key);
      else this.#storage?.setItem(key, text);
    } catch (error) {
      console.warn(`[persistedCell] "${key}" was not stored`, error);
    }
  }
}
