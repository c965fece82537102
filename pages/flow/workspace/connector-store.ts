/*
 * Keeps one cell per provider, holding whether it is connected. Reading a cell that isn't fresh
 * queues its provider; after a second without new names one request goes out for the whole queue,
 * and its answers land in the same cells through `setConnection`. When attention returns to the
 * page, those not known to be connected are queued again. `dispose` stops the listener and the
 * waiting timer.
 */
import { cell, type Readable, type Writable } from "#/base/cell";
import { isRecent } from "#/base/is-recent";
import type { Disposable, Dispose } from "#/base/lifetime";
import { backendEndpoints } from "#/pages/client/endpoints";
import { onAttention, pageSignals, type PageSignals } from "#/pages/client/page-signals";
import { fetchAppsByService } from "./connector-apps";

interface Connection {
  readonly isConnected$: Writable<boolean | undefined>;
  /**
   * Milliseconds since the epoch, or 0 for never. A failed question leaves it alone, so the next
   * read asks again.
   */
  updatedAt: number;
}

type FetchApps = (providers: readonly string[]) => Promise<Readonly<Record<string, unknown>> | undefined>;

const freshMs = 60_000;
const gatherMs = 1000;

/** Which outside services the user has connected. It asks when somebody wants to know, and for all of them together. */
export class ConnectorStore implements Disposable {
  readonly #connections = new Map<string, Connection>();
  readonly #fetchApps: FetchApps;
  readonly #pending = new Set<string>();
  /**
   * Names whose request is under way. They have left `#pending`, and without this set a read in
   * the meantime would send them a second time.
   */
  readonly #asked = new Set<string>();
  readonly #stopListening: Dispose;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    fetchApps: FetchApps = (providers) => fetchAppsByService(backendEndpoints.connectionURL, providers),
    signals: PageSignals = pageSignals,
  ) {
    this.#fetchApps = fetchApps;
    // Services are connected in the browser.
    this.#stopListening = onAttention(() => {
      for (const [provider, { isConnected$ }] of this.#connections) {
        // Pays no heed to how fresh the answer is: a `false` from five seconds ago may be outdated
        // by now.
        if (!isConnected$.peek()) this.#askFor(provider);
      }
    }, signals);
  }

  /** Holds nothing until it is known. */
  getConnection$(provider: string): Readable<boolean | undefined> {
    const connection = this.#connectionOf(provider);
    if (!isRecent(connection.updatedAt, freshMs)) this.#askFor(provider);
    return connection.isConnected$;
  }

  /** The user has just connected it, or ended that. */
  setConnection(provider: string, isConnected: boolean): void {
    const connection = this.#connectionOf(provider);
    connection.isConnected$.set(isConnected);
    connection.updatedAt = Date.now();
  }

  dispose(): void {
    this.#stopListening();
    clearTimeout(this.#timer);
    for (const { isConnected$ } of this.#connections.values()) isConnected$.dispose();
  }

  #connectionOf(provider: string): Connection {
    let connection = this.#connections.get(provider);
    if (!connection) {
      connection = { isConnected$: cell<boolean | undefined>(undefined), updatedAt: 0 };
      this.#connections.set(provider, connection);
    }
    return connection;
  }

  #askFor(provider: string): void {
    if (this.#pending.has(provider) || this.#asked.has(provider)) return;
    this.#pending.add(provider);
    // Each new name starts the wait over: names at 0 and 900 ms go out together at 1900 ms.
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#update(), gatherMs);
  }

  async #update(): Promise<void> {
    const providers = [...this.#pending];
    const askedAt = Date.now();
    this.#pending.clear();
    for (const provider of providers) this.#asked.add(provider);
    try {
      const apps = await this.#fetchApps(providers);
      if (apps) {
        for (const provider of providers) {
          // What the user did meanwhile is newer.
          if (this.#connectionOf(provider).updatedAt > askedAt) continue;
          // A provider that the answer lacks counts as not connected, even one named like an
          // inherited property.
          this.setConnection(provider, Object.hasOwn(apps, provider) && Boolean(apps[provider]));
        }
      }
    } catch (error) {
      console.error("Failed to fetch connector apps:", error);
    } finally {
      // Also after a failure, or these names could never be asked for again.
      for (const provider of providers) this.#asked.delete(provider);
    }
  }
}
