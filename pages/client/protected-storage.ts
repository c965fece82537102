/*
 * Hands each secret to the host for encryption and stores what comes back, or keeps the secret
 * itself in a map when the host answers nothing or there is no storage. Plain secrets never go to
 * the storage.
 */
import { pageStorage } from "#/base/page-storage";
import type { TextStorage } from "#/base/persisted-cell";
import type { KeyStoreAnswer, KeyStoreRequest } from "#/contracts/host/key-store";
import { hostServices } from "./host-services";

type AskKeyStore = (request: KeyStoreRequest) => Promise<KeyStoreAnswer>;

/** Keeps secrets: on the disk as the host has encrypted them, and where nothing encrypts them until the page ends. */
export class ProtectedStorage {
  readonly #ask: AskKeyStore;
  readonly #storage: TextStorage | undefined;
  readonly #inMemory = new Map<string, string>();

  constructor(
    ask: AskKeyStore = hostServices?.askKeyStore ?? (async () => undefined),
    storage: TextStorage | undefined = pageStorage("localStorage"),
  ) {
    this.#ask = ask;
    this.#storage = storage;
  }

  async getItem(key: string): Promise<string | undefined> {
    const stored = this.#storage?.getItem(key);
    // A stored text takes precedence over the map, and the host has to decrypt it first.
    return stored ? this.#ask({ reveal: stored }) : this.#inMemory.get(key);
  }

  async setItem(key: string, secret: string): Promise<void> {
    // Must come first: if the new secret ends up in memory, an old stored text would still win in
    // `getItem`.
    this.removeItem(key);
    const stored = await this.#ask({ protect: secret });
    if (stored && this.#storage) this.#storage.setItem(key, stored);
    else this.#inMemory.set(key, secret);
  }

  removeItem(key: string): void {
    this.#storage?.removeItem(key);
    this.#inMemory.delete(key);
  }
}

export const protectedStorage = new ProtectedStorage();
