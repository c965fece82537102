import { CachedLoader } from "#/base/cached-loader";
import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import { nearbyPlace } from "#/pages/client/own-address";
import { fetchAnswer } from "#/pages/client/request";

const storeName = "zavik-package-readme-cache";

/** A hundred times what people read, in bytes. */
const longest = 5_000_000;

/** The read-me texts of packages by their addresses. They never change, so each is fetched once. */
export class PackageReadmeCache {
  readonly #store: KeyValueStore<string>;
  readonly #texts: CachedLoader<string, string>;

  constructor(store: KeyValueStore<string> = openKeyValueStore(storeName, storeName)) {
    this.#store = store;
    this.#texts = new CachedLoader(async (url) => {
      const stored = await store.get(url);
      if (isReadme(stored)) return stored;
      if (nearbyPlace(url)) throw new Error(`${url} is a device beside us, which does what it is asked`);
      // Nobody needs to know who reads it.
      const { text } = await fetchAnswer(url, { send: fetch, longest });
      if (!isReadme(text)) throw new Error(`There is no text at ${url}`);
      store.change([[url, text]]).catch((error) => console.warn("[PackageReadmeCache] not stored", error));
      return text;
    });
  }

  /** Which read-mes are there tells what somebody looked at. */
  clear(): Promise<void> {
    return this.#store.update("", (texts) => ({ leaving: [...texts.keys()] }));
  }

  /** Nothing when it can't be had; the next call tries again. */
  async getPackageReadmeByUrl(url: string): Promise<string | undefined> {
    try {
      return await this.#texts.get(url);
    } catch (error) {
      console.error("Failed to fetch package readme", error);
      return undefined;
    }
  }
}

/** The sign-in page of a network, for one, answers in the place of every service. */
function isReadme(text: string | undefined): text is string {
  return !!text && !/^\s*<(!doctype )?html\b/i.test(text);
}

export const packageReadmeCache = new PackageReadmeCache();
