import { tryParseJson } from "#/base/json";
import { forgetStored, pageStorage, storedKeys } from "#/base/page-storage";
import { openWindows, windowId } from "#/pages/client/open-windows";

/** A change of a file, as long as it isn't known whether the cloud has it. */
export interface UntakenChange {
  readonly path: string;
  /** Null stands for a file that is to go. */
  readonly text: string | null;
  /** What the cloud had when it was last asked. */
  readonly before: string | null;
  /** It was on its way when its page was last heard of. */
  readonly isSent: boolean;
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

  constructor(userId: string, projectId: string, surroundings: Surroundings = {}) {
    this.#prefix = `${prefixOf(userId)}${projectId}:`;
    this.#storage = surroundings.storage ?? pageStorage("localStorage");
    this.#windowId = surroundings.windowId ?? windowId;
    this.#openWindows = surroundings.openWindows ?? openWindows;
  }

  keep(change: UntakenChange): void {
    try {
      const stored: StoredChange = { ...change, changedAt: Date.now() };
      this.#storage?.setItem(this.#keyOf(change.path), JSON.stringify(stored));
    } catch (error) {
      console.warn("[UntakenChanges] a change was not kept", error);
    }
  }

  remove(path: string): void {
    this.#storage?.removeItem(this.#keyOf(path));
  }

  /**
   * Hands over what no other window is about to send, the newest change of each file. Whoever takes them has to keep them
   * from now on.
   */
  async take(): Promise<readonly UntakenChange[]> {
    if (this.#keys().length === 0) return [];
    const windows = await this.#openWindows();
    const isLost = (key: string) => {
      const owner = key.slice(this.#prefix.length).split(":")[0]!;
      return owner === this.#windowId || !windows.has(owner);
    };
    const changes = this.#keys()
      .filter(isLost)
      .flatMap((key) => {
        const change = tryParseJson(this.#storage?.getItem(key) ?? "") as StoredChange | null;
        this.#storage?.removeItem(key);
        return change ?? [];
      })
      .toSorted((a, b) => a.changedAt - b.changedAt);
    return [...new Map(changes.map((change) => [change.path, change])).values()];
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
export function projectsWithUntakenChanges(
  userId: string,
  storage = pageStorage("localStorage"),
): ReadonlySet<string> {
  const prefix = prefixOf(userId);
  const keys = storedKeys(storage, prefix);
  return new Set(keys.map((key) => key.slice(prefix.length).split(":")[0]!));
}

/** Whether an ended page's change must still be sent, now that the cloud has this text. */
export function isStillToSend({ text, before, isSent }: UntakenChange, now: string | null): boolean {
  if (now === text) return false;
  // What was on its way has most likely arrived. Then somebody went on from there, and it is out of date.
  return now === before || !isSent;
}
