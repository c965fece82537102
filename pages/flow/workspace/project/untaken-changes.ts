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
  /** That of the cloud's files when `before` was among them. */
  readonly version?: number | undefined;
  /**
   * The names of the flows or blocks beside the changed one then: any other has come since, or been renamed. Of changes that
   * are kept together, one tells them for all that lie in the same folder.
   */
  readonly beside?: readonly string[] | undefined;
}

interface StoredChange extends UntakenChange {
  readonly changedAt: number;
}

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
  /** Before that, what stands under this window's name was left when it had the project open earlier. */
  #hasKept = false;
  /** The files whose records tell these names in this task: thousands of changes may stand beside the same thousands. */
  readonly #tellers = new Map<readonly string[], string>();

  constructor(userId: string, projectId: string, surroundings: Surroundings = {}) {
    this.#prefix = `${prefixOf(userId)}${projectId}:`;
    this.#kept = surroundings.kept ?? new KeptRecords();
    this.#windowId = surroundings.windowId ?? windowId;
    this.#openWindows = surroundings.openWindows ?? openWindows;
  }

  /**
   * Keeps these changes, and forgets those of the files that are `leaving`: all of it or nothing. It begins to write at once
   * and never fails. Answers whether it is on the disk.
   */
  keep(changes: readonly UntakenChange[], leaving: readonly string[] = []): Promise<boolean> {
    this.#hasKept = true;
    if (leaving.length > 0) this.#tellers.clear();
    return this.#kept.change({
      entering: this.#toRecords(changes),
      leaving: leaving.map((path) => this.#keyOf(path)),
    });
  }

  /**
   * Hands over what pages that have ended have left, that of each by itself and the oldest first. In its place this window
   * keeps what is answered.
   */
  async take(takeOver: (changes: readonly UntakenChange[]) => readonly UntakenChange[]): Promise<void> {
    if ((await this.#kept.read(this.#prefix)).size === 0) return;
    const windows = await this.#openWindows();
    const isLeft = (owner: string) => (owner === this.#windowId ? !this.#hasKept : !windows.has(owner));
    await this.#kept.update(this.#prefix, (records) => {
      const left = changesByOwner(this.#prefix, records).filter(({ owner }) => isLeft(owner));
      this.#hasKept = true;
      const own = left.map(({ changes }) => takeOver(changes)).at(-1) ?? [];
      return { entering: this.#toRecords(own), leaving: left.flatMap(({ keys }) => keys) };
    });
  }

  /** The project is gone. */
  clear({ olderThanMs = 0 } = {}): void {
    const isOld = (record: unknown) =>
      readChange(record).every(({ changedAt }) => changedAt <= Date.now() - olderThanMs);
    void this.#kept.update(this.#prefix, (records) => ({
      leaving: [...records].filter(([, record]) => isOld(record)).map(([key]) => key),
    }));
  }

  #keyOf(path: string): string {
    return `${this.#prefix}${this.#windowId}:${path}`;
  }

  #toRecords(changes: readonly UntakenChange[]): readonly (readonly [string, StoredChange])[] {
    const changedAt = Date.now();
    return changes.map((change) => {
      const beside = this.#isTeller(change) ? change.beside : undefined;
      return [this.#keyOf(change.path), { ...change, beside, changedAt }];
    });
  }

  #isTeller({ path, beside }: UntakenChange): boolean {
    if (!beside || beside.length === 0) return true;
    if (this.#tellers.size === 0) void Promise.resolve().then(() => this.#tellers.clear());
    if (!this.#tellers.has(beside)) this.#tellers.set(beside, path);
    return this.#tellers.get(beside) === path;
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

interface OwnersChanges {
  readonly owner: string;
  readonly keys: string[];
  readonly changes: StoredChange[];
}

function changesByOwner(prefix: string, records: ReadonlyMap<string, unknown>): readonly OwnersChanges[] {
  const byOwner = new Map<string, OwnersChanges>();
  for (const [key, record] of records) {
    const owner = key.slice(prefix.length).split(":")[0]!;
    const own = byOwner.get(owner) ?? { owner, keys: [], changes: [] };
    byOwner.set(owner, own);
    own.keys.push(key);
    own.changes.push(...readChange(record));
  }
  const lastOf = ({ changes }: OwnersChanges) => Math.max(...changes.map(({ changedAt }) => changedAt));
  return [...byOwner.values()].toSorted((a, b) => lastOf(a) - lastOf(b));
}

function readChange(record: unknown): readonly StoredChange[] {
  const { path, text, before, isSent, sent, version, beside, changedAt } = fieldsOf(record);
  if (typeof path !== "string" || !isContent(text)) return [];
  return [
    {
      path,
      text,
      before: textOf(before) ?? null,
      // Earlier versions told only that the text itself was on its way.
      sent: isContent(sent) ? sent : isSent === true ? text : undefined,
      version: typeof version === "number" ? version : undefined,
      beside: Array.isArray(beside) ? beside.flatMap((name) => textOf(name) ?? []) : undefined,
      changedAt: Number(changedAt) || 0,
    },
  ];
}

const isContent = (value: unknown): value is string | null => value === null || typeof value === "string";
