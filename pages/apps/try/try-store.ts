import { cell, type Readable, type Writable } from "#/base/cell";
import { LatestRequest } from "#/base/latest-request";
import { DisposableBag } from "#/base/lifetime";
import { type searchRegistryPackages, searchScopedPackages } from "#/pages/flow/workspace/package-search";
import { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { fetchStarredPackages, starPackage, unstarPackage } from "#/pages/flow/workspace/starred-packages";
import { storePerUser } from "#/pages/session/web-store";
import type { EnteredValues } from "../run-form/input-values";
import { listStores } from "./list-stores";

type Scopes = Parameters<typeof searchScopedPackages>[0];
type Search = typeof searchRegistryPackages;

/** The packages that the user can try out: lists and entries that outlive the page, and which packages have a star. */
export class TryStore extends DisposableBag {
  readonly $: { readonly starredPackageNames$: Readable<readonly string[]> };
  /** Which lists are open: the user's own, or everybody's. */
  readonly tab$: Writable<"starred" | "explore"> = cell("starred");
  /** One text for all that can be searched. */
  readonly searchText$: Writable<string> = cell("");
  readonly self: PackageList;
  readonly starred: PackageList;
  /** Both of them, as far as they fit the text. */
  readonly favorite: PackageList;
  /** The whole registry. */
  readonly explore: PackageList;

  readonly #entered = new Map<string, Writable<EnteredValues>>();
  readonly #starredPackageNames$ = cell<readonly string[]>([]);
  readonly #names = this.add(new LatestRequest());
  readonly #place = this.add(new LatestRequest());
  #areNamesKnown = false;

  constructor(language$: Readable<string>, userId: string) {
    super();
    this.$ = { starredPackageNames$: this.#starredPackageNames$ };
    const { searchText$ } = this;
    const scoped =
      (scopes: Scopes): Search =>
      (text, options) =>
        searchScopedPackages(scopes, text, options);
    this.self = this.add(
      new PackageList(language$, { store: listStores.self, userId, search: scoped("maintaining") }),
    );
    this.starred = this.add(
      new PackageList(language$, { store: listStores.starred, userId, search: scoped("starred") }),
    );
    const search = scoped("maintaining,starred");
    this.favorite = this.add(
      new PackageList(language$, { store: listStores.favorite, userId, search, searchText$ }),
    );
    this.explore = this.add(new PackageList(language$, { store: listStores.explore, searchText$ }));
  }

  /** What has been entered to run a block. It stays while the user looks at others, and after a run to be changed. */
  enteredFor(blockResourceName: string): Writable<EnteredValues> {
    const entered$ = this.#entered.get(blockResourceName) ?? cell<EnteredValues>(new Map());
    this.#entered.set(blockResourceName, entered$);
    return entered$;
  }

  /** Opens the lists in which this package stands. When nobody can tell, those that are open stay. */
  async showListOf(packageName: string): Promise<void> {
    const former = this.tab$.peek();
    try {
      await this.#place.run(
        (signal) => searchScopedPackages("maintaining,starred", packageName, { signal }),
        ({ items }) => {
          const isMine = items.some(({ name }) => name === packageName);
          if (this.tab$.peek() === former) this.tab$.set(isMine ? "starred" : "explore");
        },
      );
    } catch (error) {
      console.warn("[TryStore] nobody can tell whose package this is", error);
    }
  }

  /** What it knew stays when the service can't be asked. */
  async ensureStarredPackageNames(): Promise<void> {
    try {
      await this.#names.run(fetchStarredPackages, (names) => {
        this.#areNamesKnown = true;
        this.#starredPackageNames$.set(names);
      });
    } catch (error) {
      console.warn("[TryStore] the starred packages are not known", error);
    }
  }

  async toggleStarPackage(packageName: string): Promise<void> {
    const isStarred = this.#starredPackageNames$.peek().includes(packageName);
    await (isStarred ? unstarPackage : starPackage)(packageName);
    // An answer that is on its way may be older than this.
    this.#names.cancel();
    const others = this.#starredPackageNames$.peek().filter((name) => name !== packageName);
    this.#starredPackageNames$.set(isStarred ? others : [...others, packageName]);
    if (!this.#areNamesKnown) void this.ensureStarredPackageNames();
    void this.starred.packages.reload();
    void this.favorite.packages.reload();
  }
}

export const tryStoreOf = storePerUser("tryStore", ({ lang$, user }) => new TryStore(lang$, user.uid));
