import type { Disposable } from "#/base/lifetime";
import { LocalChanges } from "#/base/local-changes";
import { PagedList } from "#/base/paged-list";
import type { EntryMoves } from "./entry-moves";
import { entriesOf, type FileEntry } from "./file-entry";
import type { ObjectStorage } from "./object-storage";

/** The first rows are to be there at once; the rest follows in large steps. */
const firstPage = 50;
const furtherPages = 1000;

/**
 * What lies in the folder that is shown. All of it is fetched, since only then it can be sorted. What changes here counts
 * more than an answer that was asked for before.
 */
export class FolderListing implements Disposable {
  readonly #storage: ObjectStorage;
  readonly #moves: EntryMoves;
  readonly #pages = new PagedList<string, FileEntry>({
    fetchPage: (from) => this.#fetch(from),
    keyOf: ({ key }) => key,
    keepOnFailure: true,
  });
  #folder = "/";
  #changes = new LocalChanges();

  readonly state$ = this.#pages.$.state$;
  /** By their paths. */
  readonly entries = this.#pages.items;

  constructor(storage: ObjectStorage, moves: EntryMoves) {
    this.#storage = storage;
    this.#moves = moves;
  }

  open(folder: string): Promise<void> {
    this.#folder = folder;
    this.#changes = new LocalChanges();
    this.#pages.clear();
    return this.reload();
  }

  async reload(): Promise<void> {
    await this.#pages.reload();
    await this.loadMore();
  }

  async loadMore(): Promise<void> {
    for (;;) {
      const folder = this.#folder;
      await this.#pages.loadMore();
      const state = this.state$.peek();
      if (folder !== this.#folder || state.kind !== "ready" || !state.hasMore || state.error !== undefined)
        return;
    }
  }

  /** Shows what has changed here without asking for it. */
  change(entering: readonly FileEntry[], leaving: readonly string[] = []): void {
    for (const key of [...leaving, ...entering.map((entry) => entry.key)]) this.#changes.note(key);
    this.entries.change(
      entering.map((entry) => [entry.key, entry]),
      leaving,
    );
  }

  dispose(): void {
    this.#pages.dispose();
  }

  async #fetch(from: string | undefined): Promise<{ items: FileEntry[]; next?: string }> {
    const changes = this.#changes;
    const asked = changes.ask();
    // A long list that is loaded again stays long, so that nobody loses their place in it.
    const isBeginning = from === undefined && this.entries.size <= firstPage;
    const query = {
      prefix: this.#folder,
      isFlat: true,
      from,
      limit: isBeginning ? firstPage : furtherPages,
    };
    // What another window moves is in the list, too, and half of it in two places.
    const [page] = await Promise.all([this.#storage.list(query), this.#moves.look()]);
    const isOurs = ({ key }: FileEntry) => changes.isNewer(key, asked);
    const ours = from === undefined ? [...this.entries.values()].filter(isOurs) : [];
    return {
      items: [...entriesOf(page).filter((entry) => !isOurs(entry)), ...ours],
      ...(page.next !== undefined && { next: page.next }),
    };
  }
}
