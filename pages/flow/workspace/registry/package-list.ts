import { cell, type Readable, type Writable } from "#/base/cell";
import { type Dispose, type Disposable, DisposableBag } from "#/base/lifetime";
import { PagedList } from "#/base/paged-list";
import { listReader } from "#/base/read-fields";
import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import { type PackageListItem, readPackageListItem } from "../package-list-item";
import { type PackageCursor, searchRegistryPackages } from "../package-search";

const typingPauseMs = 300;
/** How long what fitted the text before may stand below the new one. */
const patienceMs = 500;

/** First pages by language. */
type PackageStore = KeyValueStore<unknown>;

const readFirstPage = listReader(readPackageListItem);

interface PackageListOptions {
  /** By default the whole registry is searched. */
  readonly search?: typeof searchRegistryPackages;
  /** Several lists may follow one text. */
  readonly searchText$?: Writable<string>;
  /** Keeps the first page for the next time. */
  readonly store: PackageStore;
  /** Whose list it is, if it isn't the same for all. */
  readonly userId?: string;
}

/** Packages that fit what the user types. Without a text the list begins with those of the last time. */
export class PackageList implements Disposable {
  readonly searchText$: Writable<string>;
  /** By name. */
  readonly packages: PagedList<string, PackageListItem, PackageCursor>;

  readonly #language$: Readable<string>;
  readonly #store: PackageStore;
  readonly #userId: string | undefined;
  readonly #bag = new DisposableBag();
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** What the packages at hand were looked for with. */
  #foundText = "";

  constructor(language$: Readable<string>, options: PackageListOptions) {
    const { search = searchRegistryPackages, searchText$ = cell(""), store, userId } = options;
    this.searchText$ = searchText$;
    this.#language$ = language$;
    this.#store = store;
    this.#userId = userId;
    this.packages = this.#bag.add(
      new PagedList<string, PackageListItem, PackageCursor>({
        keyOf: ({ name }) => name,
        keepOnFailure: true,
        fetchPage: async (next, signal) => {
          const [text, language] = [searchText$.peek(), language$.peek()];
          const page = await search(text, { language, next, signal });
          if (next === undefined) this.#foundText = text;
          if (!text && next === undefined) this.#remember(language, page.items);
          return page;
        },
      }),
    );
    this.#bag.add(() => clearTimeout(this.#timer));
  }

  /** Fetches the list, and keeps it as it should be until whoever shows it ends that. */
  open(): Dispose {
    const following = new DisposableBag();
    following.add(this.searchText$.subscribe(() => this.#later(typingPauseMs, () => this.#search())));
    following.add(this.#language$.subscribe(() => this.#later(0, () => this.packages.reload())));
    // The text may have changed while another list was open.
    if (this.searchText$.peek() !== this.#foundText) this.packages.items.clear();
    if (!this.searchText$.peek() && this.packages.items.size === 0) void this.#recall();
    void this.packages.reload();
    this.#bag.add(following);
    return () => this.#bag.release(following);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #later(delay: number, work: () => Promise<void>): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void work(), delay);
  }

  /** What fits another text doesn't stay as if it fitted this one when the answer is late or none. */
  async #search(): Promise<void> {
    const late = setTimeout(() => this.#forgetWhen("loading"), patienceMs);
    await this.packages.reload();
    clearTimeout(late);
    this.#forgetWhen("failed");
  }

  #forgetWhen(state: "loading" | "failed"): void {
    if (this.packages.$.state$.peek().kind !== state || this.#bag.disposed) return;
    this.packages.items.clear();
    if (!this.searchText$.peek()) void this.#recall();
  }

  async #recall(): Promise<void> {
    try {
      const known = readFirstPage(await this.#store.get(keyOf(this.#language$.peek(), this.#userId)));
      // The service may have answered first.
      if (known && this.packages.$.state$.peek().kind !== "ready" && !this.#bag.disposed)
        this.packages.items.replace(known.map((item) => [item.name, item]));
    } catch (error) {
      console.warn("[PackageList] the last list could not be read", error);
    }
  }

  #remember(language: string, items: readonly PackageListItem[]): void {
    this.#store.change([[keyOf(language, this.#userId), items]]).catch((error) => {
      console.warn("[PackageList] the list was not stored", error);
    });
  }
}

/** Where a list keeps its first pages on this machine. */
export function openPackageStore(name: string): PackageStore {
  return openKeyValueStore(name, name);
}

export function forgetFirstPages(store: PackageStore, userId?: string): Promise<void> {
  return store.change(
    [],
    ["en", "zh-CN"].map((language) => keyOf(language, userId)),
  );
}

const keyOf = (language: string, userId?: string) =>
  ["packages", language, ...(userId ? [userId] : [])].join(":");
