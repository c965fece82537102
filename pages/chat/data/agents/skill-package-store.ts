/*
 * Holds a user's skill packages and a debounced search, and joins the two into the list to show.
 * Listing fills a map of the user's own packages; searching fills a separate list of raw hits, and
 * derived cells combine both whenever either changes. Adding, saving and deleting call the service
 * first and touch the map only after it has answered, so a failed call leaves the lists as they
 * were. The built-in package never enters the map: it is put in front of the list, and the methods
 * that change packages ignore it.
 */
import { CachedLoader } from "#/base/cached-loader";
import { cell, derive, type Readable } from "#/base/cell";
import { LatestRequest } from "#/base/latest-request";
import type { Disposable } from "#/base/lifetime";
import { ReactiveMap } from "#/base/reactive-map";
import { entriesReader, recordReader } from "#/base/read-fields";
import { singleFlight } from "#/base/single-flight";
import { type CallProcedure, callProcedure } from "#/pages/client/call-procedure";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";
import { storePerUser } from "#/pages/session/web-store";
import {
  builtInSkillsPackage,
  readSkillPackageHit,
  type SkillPackageHit,
  type SkillPackageItem,
  toFoundItem,
  toManagedItem,
} from "./skill-package";

/**
 * Serves both the listing and the search, which each keep their own state.
 */
export type SkillPackagesState =
  | { readonly kind: "idle" | "loading" | "ready" }
  | { readonly kind: "failed"; readonly error: unknown };

interface SkillPackageStoreOptions {
  readonly callProcedure: CallProcedure;
  readonly search?: (text: string) => Promise<readonly SkillPackageHit[]>;
}

const SKILL_SEARCH_DEBOUNCE_MS = 300;

/** The packages of skills that a user has, the built-in one first, and the search for more. */
export class SkillPackageStore implements Disposable {
  readonly $: {
    readonly state$: Readable<SkillPackagesState>;
    readonly items$: Readable<readonly SkillPackageItem[]>;
    readonly searchText$: Readable<string>;
    readonly searchState$: Readable<SkillPackagesState>;
    /** What was found, while there is a search text. */
    readonly visibleItems$: Readable<readonly SkillPackageItem[]>;
  };

  readonly #state$ = cell<SkillPackagesState>({ kind: "idle" });
  /**
   * Keyed by package name, without the built-in one; its order is the order shown.
   */
  readonly #own = new ReactiveMap<string, SkillPackageItem>();
  readonly #text$ = cell("");
  readonly #searchState$ = cell<SkillPackagesState>({ kind: "idle" });
  /**
   * Kept raw, not as items, so that what the user owns is looked up anew when the map changes.
   */
  readonly #hits$ = cell<readonly SkillPackageHit[]>([]);
  readonly #call: CallProcedure;
  readonly #search: (text: string) => Promise<readonly SkillPackageHit[]>;
  readonly #searches = new LatestRequest();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor({ callProcedure, search }: SkillPackageStoreOptions) {
    this.#call = callProcedure;
    this.#search = search ?? cachedSearch();
    // Until the listing is ready even the built-in package is held back, so the list is empty
    // while loading and after a failure.
    const items$ = derive(() =>
      this.#state$.value.kind === "ready" ? [builtInSkillsPackage, ...this.#own.values()] : [],
    );
    // Reads the map through getItem, so a hit turns into a managed item as soon as its package is
    // added, without a new search.
    const found$ = derive(() =>
      this.#hits$.value.map((hit) => toFoundItem(hit, this.getItem(hit.packageName))),
    );
    this.$ = {
      state$: this.#state$,
      items$,
      searchText$: this.#text$,
      searchState$: this.#searchState$,
      visibleItems$: derive(() => (this.#text$.value.trim() ? found$.value : items$.value)),
    };
  }

  /** Lists the user's packages, once. Fails when they can't be listed; the next call tries again. */
  readonly load = singleFlight(async (): Promise<void> => {
    // A finished listing isn't repeated; after "failed" this lets the next call through.
    if (this.#state$.peek().kind === "ready") return;
    this.#state$.set({ kind: "loading" });
    try {
      const records = await this.#call("listSkillPackages", {});
      // The map is filled before the state turns ready, or items$ could briefly show the built-in
      // package alone.
      this.#own.replace(
        records.filter(isForeign).map((record) => [record.packageName, toManagedItem(record)]),
      );
      this.#state$.set({ kind: "ready" });
    } catch (error) {
      // The error goes both into the state, for whoever watches it, and to the caller.
      this.#state$.set({ kind: "failed", error });
      throw error;
    }
  });

  /** One of the user's packages. */
  getItem(packageName: string): SkillPackageItem | undefined {
    return packageName === builtInSkillsPackage.packageName
      ? builtInSkillsPackage
      : this.#own.get(packageName);
  }

  /**
   * The text changes at once, the search waits. The old timer and the old request are both stopped
   * first, since either could still bring hits for a former text. Former hits stay until the new
   * answer comes; a text of blanks only clears them and sets the state to idle.
   */
  setSearchText(text: string): void {
    this.#text$.set(text);
    clearTimeout(this.#timer);
    this.#searches.cancel();
    const searched = text.trim();
    this.#searchState$.set({ kind: searched ? "loading" : "idle" });
    if (searched) this.#timer = setTimeout(() => void this.#find(searched), SKILL_SEARCH_DEBOUNCE_MS);
    else this.#hits$.set([]);
  }

  /** Takes a package into the user's list. */
  async addPackage(
    packageName: string,
    version: string,
    enabledSkills: readonly string[] = [],
  ): Promise<void> {
    if (!isForeign({ packageName })) return;
    const input = { packageName, version, enabledSkills: [...enabledSkills] };
    // If the service returns no record, the input stands in for it, without creation or update
    // times.
    const record = (await this.#call("createSkillPackage", input)) ?? input;
    // Looked up after the call, so these are the hits of that moment. They supply the title and
    // description that a record lacks, unless the user already has the package.
    const hit = this.#hits$.peek().find((found) => found.packageName === packageName);
    const former = this.#own.peek(packageName);
    const item = toManagedItem(record, former ?? (hit && toFoundItem(hit, undefined)));
    if (former) this.#own.set(packageName, item);
    // A new package stands first.
    else this.#own.replace([[packageName, item], ...this.#own]);
  }

  /** Switches these skills of a package on and its others off. Without any the package leaves the user's list. */
  async savePackageSkills(
    packageName: string,
    version: string,
    skillNames: readonly string[],
  ): Promise<void> {
    if (!isForeign({ packageName })) return;
    // Empty names and duplicates go: ["s", "s", ""] becomes ["s"], and [""] counts as none.
    const enabledSkills = [...new Set(skillNames.filter(Boolean))];
    const former = this.#own.peek(packageName);
    // For a package that the user lacks, an empty choice does nothing and calls nothing.
    if (!former) {
      if (enabledSkills.length > 0) await this.addPackage(packageName, version, enabledSkills);
    } else if (enabledSkills.length === 0) {
      await this.deletePackage(packageName);
    } else {
      const record = await this.#call("updateSkillPackage", { packageName, updates: { enabledSkills } });
      // The former item is passed on because a record has no title, description, when or score;
      // without it they would be lost.
      this.#own.set(packageName, toManagedItem(record ?? { packageName, version, enabledSkills }, former));
    }
  }

  async deletePackage(packageName: string): Promise<void> {
    if (!isForeign({ packageName })) return;
    await this.#call("deleteSkillPackage", { packageName });
    this.#own.delete(packageName);
    // Left among the hits, the package would still be shown while searching, as one that the user
    // lacks.
    this.#hits$.set(this.#hits$.peek().filter((hit) => hit.packageName !== packageName));
  }

  dispose(): void {
    // A waiting timer would otherwise start a search after disposal.
    clearTimeout(this.#timer);
    this.#searches.dispose();
  }

  /**
   * Catches failures itself, because the timer that starts it awaits nothing.
   */
  async #find(text: string): Promise<void> {
    try {
      await this.#searches.run(
        () => this.#search(text),
        (hits) => {
          // The hits come before "ready", so that state never stands over the hits of a former
          // text.
          this.#hits$.set(hits);
          this.#searchState$.set({ kind: "ready" });
        },
      );
    } catch (error) {
      // Hits of an earlier text must not stand under the failed one.
      this.#hits$.set([]);
      this.#searchState$.set({ kind: "failed", error });
    }
  }
}

export const skillPackageStoreOf = storePerUser(
  "skillPackageStore",
  () => new SkillPackageStore({ callProcedure }),
);

/** The built-in package is in no list of the service, and nothing changes it. */
function isForeign({ packageName }: { readonly packageName: string }): boolean {
  return packageName !== builtInSkillsPackage.packageName;
}

function cachedSearch() {
  // Each store that gets no search of its own has its own cache: up to 100 texts, fresh for
  // 3,600,000 ms, which is one hour.
  const answers = new CachedLoader(searchSkillPackages, { freshMs: () => 3_600_000, capacity: 100 });
  return (text: string) => answers.get(text);
}

async function searchSkillPackages(text: string): Promise<readonly SkillPackageHit[]> {
  // URLSearchParams escapes the text: "a&b c" is sent as text=a%26b+c and can't add a parameter.
  const url = `${backendEndpoints.searchURL}/v1/packages/-/skills-search?${new URLSearchParams({ text })}`;
  const { data } = await fetchJson(url, recordReader({ data: entriesReader(readSkillPackageHit) }), {
    headers: { "Content-Type": "application/json" },
    toError: ({ status, statusText }) =>
      new RequestError(`Failed to fetch skill packages: ${statusText} ${status}`, status),
  });
  return data;
}
