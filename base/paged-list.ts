import { batch, cell, type Readable } from "./cell";
import { LatestRequest } from "./latest-request";
import type { Disposable } from "./lifetime";
import { ReactiveMap } from "./reactive-map";

interface Page<Item, Cursor> {
  readonly items: readonly Item[];
  /** Where the next page starts; absent on the last one. */
  readonly next?: Cursor;
}

interface PagedListOptions<Key, Item, Cursor> {
  /** Gets no cursor for the first page. */
  readonly fetchPage: (cursor: Cursor | undefined, signal: AbortSignal) => Promise<Page<Item, Cursor>>;
  readonly keyOf: (item: Item) => Key;
  /** When a first page fails, leaves what the list showed before. */
  readonly keepOnFailure?: boolean;
}

export type PagedListState =
  | { readonly kind: "loading" }
  | { readonly kind: "loading-more" }
  | { readonly kind: "failed"; readonly error: unknown }
  /** `error` tells why the last try to load more failed. */
  | { readonly kind: "ready"; readonly hasMore: boolean; readonly error?: unknown };

/** A list that is fetched page by page. Only the newest request changes it. */
export class PagedList<Key, Item, Cursor = string> implements Disposable {
  readonly $: { readonly state$: Readable<PagedListState> };
  /** In the order of the pages. An item that changes is set anew here. */
  readonly items = new ReactiveMap<Key, Item>();

  readonly #state$ = cell<PagedListState>({ kind: "ready", hasMore: false });
  readonly #options: PagedListOptions<Key, Item, Cursor>;
  readonly #requests = new LatestRequest();
  #next: Cursor | undefined;

  constructor(options: PagedListOptions<Key, Item, Cursor>) {
    this.#options = options;
    this.$ = { state$: this.#state$ };
  }

  /** Fetches the first page anew; the items of before stay until it arrives. */
  reload(): Promise<void> {
    this.#next = undefined;
    return this.#load({ kind: "loading" }, (error) => {
      if (!this.#options.keepOnFailure) this.items.clear();
      return { kind: "failed", error };
    });
  }

  /** Adds the next page, when there is one and nothing is loading. */
  async loadMore(): Promise<void> {
    const state = this.#state$.peek();
    if (state.kind !== "ready" || !state.hasMore) return;
    await this.#load({ kind: "loading-more" }, (error) => ({ kind: "ready", hasMore: true, error }));
  }

  clear(): void {
    this.#requests.cancel();
    this.items.clear();
    this.#state$.set({ kind: "ready", hasMore: false });
  }

  dispose(): void {
    this.#requests.dispose();
    this.items.dispose();
  }

  async #load(loading: PagedListState, failed: (error: unknown) => PagedListState): Promise<void> {
    this.#state$.set(loading);
    const cursor = this.#next;
    try {
      await this.#requests.run(
        (signal) => this.#options.fetchPage(cursor, signal),
        (page) => batch(() => this.#show(page, cursor === undefined)),
      );
    } catch (error) {
      batch(() => this.#state$.set(failed(error)));
    }
  }

  #show({ items, next }: Page<Item, Cursor>, isFirst: boolean): void {
    const entries = items.map((item) => [this.#options.keyOf(item), item] as const);
    if (isFirst) this.items.replace(entries);
    else this.items.change(entries.filter(([key]) => this.items.peek(key) === undefined));
    this.#next = next;
    this.#state$.set({ kind: "ready", hasMore: next !== undefined });
  }
}
