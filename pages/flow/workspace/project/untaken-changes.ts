import { fieldsOf, textOf } from "#/base/read-fields";
import { KeptRecords } from "#/pages/client/kept-records";
import { openWindows, windowId } from "#/pages/client/open-windows";

/** A change of a file, as long as it isn't known whether the cloud has it. */
export interface UntakenChange {
  readonly path: string;
  /** Null stands for a file that is to go. */
  readonly text: string | null;
  /** The text in the cloud from which the change began; null when there was no such file. */
  readonly before: string | null;
  /** What was on its way when its page was last heard of: it may have arrived. */
  readonly sent?: string | null | undefined;
}

interface StoredChange extends UntakenChange {
  /** The window that is about to send it. */
  readonly windowId: string;
  readonly changedAt: number;
}

type StoredEntry = readonly [key: string, change: StoredChange];

interface Surroundings {
  readonly kept?: KeptRecords;
  readonly windowId?: string;
  readonly openWindows?: () => Promise<ReadonlySet<string>>;
}

const prefixOf = (userId: string) => `zavik-project-untaken:${userId}:`;

/**
 * Keeps what a user has changed in a project on this machine until the cloud has it: also when the program is killed. Each
 * window has a record of its own for each file.
 */
export class UntakenChanges {
  readonly #prefix: string;
  readonly #kept: KeptRecords;
  readonly #windowId: string;
  readonly #openWindows: () => Promise<ReadonlySet<string>>;
  /** The records for which whoever uses this answers, with the file of each. */
  readonly #held = new Map<string, string>();

  constructor(userId: string, projectId: string, surroundings: Surroundings = {}) {
    this.#prefix = `${prefixOf(userId)}${projectId}:`;
    this.#kept = surroundings.kept ?? new KeptRecords();
    this.#windowId = surroundings.windowId ?? windowId;
    this.#openWindows = surroundings.openWindows ?? openWindows;
  }

  /**
   * Takes the place of all that is kept of the file, also of what was taken over. It begins to write at once, never fails,
   * and nobody has to wait for it. Answers whether the change is on the disk.
   */
  keep(change: UntakenChange): Promise<boolean> {
    const stored: StoredChange = { ...change, windowId: this.#windowId, changedAt: Date.now() };
    const key = this.#keyOf(change.path);
    const leaving = this.#letGo(change.path);
    this.#held.set(key, change.path);
    return this.#kept.change({ entering: [[key, stored]], leaving });
  }

  /** The cloud has the file's changes, or nobody wants them any more. */
  remove(path: string): void {
    void this.#kept.change({ leaving: this.#letGo(path) });
  }

  /**
   * Hands over what no open window is about to send, oldest first. Several pages may have left a change of one file. All of it
   * stays on the disk, in the name of this window, until `keep` or `remove` is called for the file.
   */
  async take(): Promise<readonly UntakenChange[]> {
    const known = readChanges(await this.#kept.read(this.#prefix));
    if (known.length === 0) return [];
    const windows = await this.#openWindows();
    // A window that has opened since isn't among them, and goes on with its own.
    const ended = new Set(known.map(([, change]) => change.windowId).filter((id) => !windows.has(id)));
    let taken: readonly StoredEntry[] = [];
    await this.#kept.update(this.#prefix, (records) => {
      taken = readChanges(records)
        .filter(([key, { windowId }]) =>
          windowId === this.#windowId ? !this.#held.has(key) : ended.has(windowId),
        )
        .map(([key, change]) => [key, { ...change, windowId: this.#windowId }]);
      return { entering: taken };
    });
    for (const [key, { path }] of taken) this.#held.set(key, path);
    return taken.map(([, change]) => change).toSorted((a, b) => a.changedAt - b.changedAt);
  }

  /** The project is gone. */
  clear(): void {
    void this.#kept.update(this.#prefix, (records) => ({ leaving: [...records.keys()] }));
  }

  #keyOf(path: string): string {
    return `${this.#prefix}${this.#windowId}:${path}`;
  }

  #letGo(path: string): readonly string[] {
    const keys = [...this.#held].flatMap(([key, own]) => (own === path ? key : []));
    for (const key of keys) this.#held.delete(key);
    return keys;
  }
}

/** The projects in which a user has changed something that the cloud may not have. */
export async function projectsWithUntakenChanges(
  userId: string,
  kept = new KeptRecords(),
): Promise<ReadonlySet<string>> {
  const prefix = prefixOf(userId);
  const records = await kept.read(prefix);
  return new Set([...records.keys()].map((key) => key.slice(prefix.length).split(":")[0]!));
}

/** Whether an ended page's change must still be sent, now that the cloud has this text. */
export function isStillToSend({ text, before, sent }: UntakenChange, now: string | null): boolean {
  if (now === text) return false;
  // What was on its way has most likely arrived. Then somebody went on from there, and it is out of date.
  return now === before || sent !== text;
}

function readChanges(records: ReadonlyMap<string, unknown>): readonly StoredEntry[] {
  return [...records].flatMap(([key, record]) => {
    const { path, text, before, isSent, sent, windowId, changedAt } = fieldsOf(record);
    if (typeof path !== "string" || !isContent(text)) return [];
    const change: StoredChange = {
      path,
      text,
      before: textOf(before) ?? null,
      // Earlier versions told only that the text itself was on its way, and the window in the key alone.
      sent: isContent(sent) ? sent : isSent === true ? text : undefined,
      windowId:
        textOf(windowId) ??
        key
          .slice(0, -path.length - 1)
          .split(":")
          .at(-1)!,
      changedAt: Number(changedAt),
    };
    return [[key, change] as const];
  });
}

const isContent = (value: unknown): value is string | null => value === null || typeof value === "string";
