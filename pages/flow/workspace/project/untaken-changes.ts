import { tryParseJson } from "#/base/json";
import { forgetStored, pageStorage, storedKeys } from "#/base/page-storage";
import { openWindows, windowId } from "#/pages/client/open-windows";

/** A change of a file, as long as it isn't known whether the cloud has it. */
export interface UntakenChange {
  readonly path: string;
  /** Null stands for a file that is to go. */
  readonly text: string | null;
  /** The text in the cloud from which the change began. Null: there was no such file. */
  readonly before: string | null;
  /** The text that was on its way when its page was last heard of. It may have arrived. */
  readonly sent?: string | null;
  /** That of the cloud's files when `before` was among them. */
  readonly version?: number;
}

interface StoredChange extends UntakenChange {
  readonly changedAt: number;
}

interface Surroundings {
  readonly storage?: Storage | undefined;
  readonly windowId?: string;
  readonly openWindows?: () => Promise<ReadonlySet<string>>;
}

const prefixOf = (userId: string) => `zavik-project-untaken:${userId}:`;

/**
 * Keeps what a user has changed in a project on this machine until the cloud has it: also when the program ends. Each
 * window has a place of its own for each file.
 */
export class UntakenChanges {
  readonly #prefix: string;
  readonly #storage: Storage | undefined;
  readonly #windowId: string;
  readonly #openWindows: () => Promise<ReadonlySet<string>>;
  /** Before that, what stands under this window's name was left by a project that it had open earlier. */
  #hasKept = false;

  constructor(userId: string, projectId: string, surroundings: Surroundings = {}) {
    this.#prefix = `${prefixOf(userId)}${projectId}:`;
    this.#storage = surroundings.storage ?? pageStorage("localStorage");
    this.#windowId = surroundings.windowId ?? windowId;
    this.#openWindows = surroundings.openWindows ?? openWindows;
  }

  /** Keeps these, and forgets those of the files that are `leaving`. */
  async keep(changes: readonly UntakenChange[], leaving: readonly string[] = []): Promise<void> {
    this.#hasKept = true;
    try {
      for (const path of leaving) this.#storage?.removeItem(this.#keyOf(path));
      for (const change of changes) {
        const stored: StoredChange = { ...change, changedAt: Date.now() };
        this.#storage?.setItem(this.#keyOf(change.path), JSON.stringify(stored));
      }
    } catch (error) {
      console.warn("[UntakenChanges] a change was not kept", error);
    }
  }

  /**
   * Hands over what windows that have ended have left, those of each by themselves and the oldest first. What is answered
   * is kept in their place.
   */
  async take(
    takeOver: (changes: readonly UntakenChange[]) => readonly UntakenChange[],
  ): Promise<void> {
    if (this.#keys().length === 0) return;
    const windows = await this.#openWindows();
    const ownerOf = (key: string) => key.slice(this.#prefix.length).split(":")[0]!;
    const left = [...new Set(this.#keys().map(ownerOf))].flatMap((owner) => {
      if (owner === this.#windowId ? this.#hasKept : windows.has(owner)) return [];
      const keys = this.#keys().filter((key) => ownerOf(key) === owner);
      const changes = keys.flatMap(
        (key) => (tryParseJson(this.#storage?.getItem(key) ?? "") as StoredChange | null) ?? [],
      );
      return [{ keys, changes, changedAt: Math.max(...changes.map((change) => change.changedAt)) }];
    });
    for (const { keys, changes } of left.toSorted((a, b) => a.changedAt - b.changedAt)) {
      const own = takeOver(changes);
      for (const key of keys) this.#storage?.removeItem(key);
      void this.keep(own);
    }
  }

  /** The project is gone. */
  clear(): void {
    forgetStored(this.#storage, this.#prefix);
  }

  #keyOf(path: string): string {
    return `${this.#prefix}${this.#windowId}:${path}`;
  }

  #keys(): string[] {
    return storedKeys(this.#storage, this.#prefix);
  }
}

/** The projects in which a user has changed something that the cloud may not have. */
export async function projectsWithUntakenChanges(
  userId: string,
  storage = pageStorage("localStorage"),
): Promise<ReadonlySet<string>> {
  const prefix = prefixOf(userId);
  const keys = storedKeys(storage, prefix);
  return new Set(keys.map((key) => key.slice(prefix.length).split(":")[0]!));
}
