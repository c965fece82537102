/*
 * Feeds a paged list of packages from the registry search. From construction until dispose, a
 * change of text or language sets the one timer, which reloads the list; open reloads without it.
 * Each fetch reads text and language as they are at that moment. A first page without a text goes
 * to the store, from where open can show it before the registry answers.
 */
import { cell, type Readable, type Writable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { PagedList } from "#/base/paged-list";
import type { PackagePage } from "#/contracts/search";
import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import type { PackageListItem } from "../package-list-item";
import { searchRegistryPackages } from "../package-search";

const storeName = "zavik-web-package-panel-list";
const typingPauseMs = 300;

/**
 * What a page names as the place of the one after it; a first page is asked for without one.
 */
type Cursor = NonNullable<PackagePage["next"]>;

interface RegistryPickerOptions {
  readonly search?: typeof searchRegistryPackages;
  readonly store?: KeyValueStore<readonly PackageListItem[]>;
}

/** The packages of the registry that fit what the user types. Without a text it begins with those of the last time. */
export class WebRegistryPickerStore implements Disposable {
  readonly searchText$: Writable<string> = cell("");
  /** By name. */
  readonly packages: PagedList<string, PackageListItem, Cursor>;

  readonly #language$: Readable<string>;
  readonly #store: KeyValueStore<readonly PackageListItem[]>;
  readonly #bag = new DisposableBag();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(language$: Readable<string>, options: RegistryPickerOptions = {}) {
    const { search = searchRegistryPackages, store = openKeyValueStore(storeName, storeName) } = options;
    this.#language$ = language$;
    this.#store = store;
    this.packages = this.#bag.add(
      new PagedList<string, PackageListItem, Cursor>({
        keyOf: ({ name }) => name,
        keepOnFailure: true,
        fetchPage: async (next, signal) => {
          const [text, language] = [this.searchText$.peek(), language$.peek()];
          const page = await search(text, { language, next, signal });
          // Results for a text, or a later page, would stand there next time as if the whole list
          // began with them.
          if (!text && next === undefined) this.#remember(language, page.items);
          return page;
        },
      }),
    );
    this.#bag.add(() => clearTimeout(this.#timer));
    this.#bag.add(this.searchText$.subscribe(() => this.#reloadIn(typingPauseMs)));
    this.#bag.add(language$.subscribe(() => this.#reloadIn(0)));
  }

  /** Call it when the list is shown. */
  async open(): Promise<void> {
    // The stored list is read to its end before the reload starts, so it can't replace what this
    // reload brings.
    if (!this.searchText$.peek() && this.packages.items.size === 0) await this.#recall();
    await this.packages.reload();
  }

  dispose(): void {
    this.#bag.dispose();
  }

  /**
   * Text and language share the timer, and the newest call wins: "t", "te" and "tea" within 300 ms
   * make one search, and a change of language takes a text still waiting along.
   */
  #reloadIn(delay: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.packages.reload(), delay);
  }

  async #recall(): Promise<void> {
    try {
      const known = await this.#store.get(keyOf(this.#language$.peek()));
      // Looked at again after the wait: a reload from the timer may have filled the list
      // meanwhile.
      if (known && this.packages.items.size === 0)
        this.packages.items.replace(known.map((item) => [item.name, item]));
    } catch (error) {
      console.warn("[WebRegistryPickerStore] the last list could not be read", error);
    }
  }

  #remember(language: string, items: readonly PackageListItem[]): void {
    // Not awaited, so the page shows without waiting for the store, and a failure there costs only
    // the next start.
    this.#store.change([[keyOf(language), items]]).catch((error) => {
      console.warn("[WebRegistryPickerStore] the list was not stored", error);
    });
  }
}

const keyOf = (language: string) => `packages:${language}`;
