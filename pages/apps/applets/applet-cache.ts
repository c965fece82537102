import { asAnswered } from "#/base/answers";
import { isDefined } from "#/base/is-defined";
import { fieldsOf, textOf } from "#/base/read-fields";
import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import { type AppletData, readAppletData } from "./applet-data";

const openCache = () => openKeyValueStore<unknown>("zavik-applets", "zavik-applets");

/**
 * The applets as the service last had them, kept on this machine so that they are there at once. Failures are logged: all
 * that is lost is the head start.
 */
export class AppletCache {
  readonly #userId: string;
  readonly #store: KeyValueStore<unknown>;

  constructor(userId: string, store = openCache()) {
    this.#userId = userId;
    this.#store = store;
  }

  /** Only this user's: the machine may have others. */
  async load(): Promise<AppletData[]> {
    const own = await this.#own();
    return own.map(({ userId: _ofTheCache, ...data }) => readAppletData(data)).filter(isDefined);
  }

  async change(entering: readonly AppletData[], leaving: readonly string[] = []): Promise<void> {
    try {
      const entries = entering.map(
        (data) => [data.id, { ...asAnswered(data), userId: this.#userId }] as const,
      );
      await this.#store.change(entries, leaving);
    } catch (error) {
      console.error("[applets] this machine could not keep them", error);
    }
  }

  async clear(): Promise<void> {
    const own = await this.#own();
    await this.change([], own.map(({ id }) => textOf(id)).filter(isDefined));
  }

  async #own(): Promise<readonly Readonly<Record<string, unknown>>[]> {
    try {
      return (await this.#store.values()).map(fieldsOf).filter(({ userId }) => userId === this.#userId);
    } catch (error) {
      console.error("[applets] those on this machine could not be read", error);
      return [];
    }
  }
}
