import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import type { AppletData } from "./applet-data";

type CachedApplet = AppletData & { readonly userId: string };

const openCache = () => openKeyValueStore<CachedApplet>("zavik-applets", "zavik-applets");

/**
 * The applets as the service last had them, kept on this machine so that they are there at once. Failures are logged: all
 * that is lost is the head start.
 */
export class AppletCache {
  readonly #userId: string;
  readonly #store: KeyValueStore<CachedApplet>;

  constructor(userId: string, store = openCache()) {
    this.#userId = userId;
    this.#store = store;
  }

  /** Only this user's: the machine may have others. */
  async load(): Promise<AppletData[]> {
    try {
      const own = (await this.#store.values()).filter(({ userId }) => userId === this.#userId);
      return own.map(({ userId: _ofTheCache, ...data }) => data);
    } catch (error) {
      console.error("[applets] those on this machine could not be read", error);
      return [];
    }
  }

  async change(entering: readonly AppletData[], leaving: readonly string[] = []): Promise<void> {
    try {
      const entries = entering.map((data) => [data.id, { ...data, userId: this.#userId }] as const);
      await this.#store.change(entries, leaving);
    } catch (error) {
      console.error("[applets] this machine could not keep them", error);
    }
  }

  async clear(): Promise<void> {
    const own = await this.load();
    await this.change(
      [],
      own.map(({ id }) => id),
    );
  }
}
