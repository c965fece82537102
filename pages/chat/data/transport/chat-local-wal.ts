import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { forgetStored, pageStorage, storedKeys } from "#/base/page-storage";

/** One event of the log. The payload is what came with it, without its place in the stream. */
export interface WalRecord {
  readonly method: LoggedMethod;
  readonly conversationId: string;
  readonly eventId: string;
  readonly seq: number;
  readonly emittedAt: number;
  readonly savedAt: number;
  readonly payload: unknown;
}

const loggedMethods = ["message", "part", "summary", "clearMessages"] as const;
type LoggedMethod = (typeof loggedMethods)[number];

/** Deltas aren't logged: the whole part follows at their end. */
export function isLogged(method: string): method is LoggedMethod {
  return (loggedMethods as readonly string[]).includes(method);
}

interface WalOptions {
  readonly storage: Storage | undefined;
  readonly now: () => number;
  readonly maxRecords?: number;
}

const keyPrefix = "zavik-chat-wal:v1:";
const freshMs = 900_000;

/**
 * A log of the newest events of the open conversation, kept on this machine until the service knows that they arrived.
 * After a sudden end of the page it fills in what was not stored yet. Each event is stored alone, since there may be
 * hundreds of large ones within a second.
 */
export class ChatLocalWal {
  readonly #keyPrefix: string;
  readonly #storage: Storage | undefined;
  readonly #now: () => number;
  readonly #maxRecords: number;
  /** The log that was used last, with what has found no room in the storage. */
  #open: { readonly conversationId: string; readonly records: readonly WalRecord[] } | undefined;
  #isFull = false;

  constructor(userId: string, { storage, now, maxRecords = 200 }: WalOptions) {
    this.#keyPrefix = `${keyPrefix}${userId}:`;
    this.#storage = storage;
    this.#now = now;
    this.#maxRecords = maxRecords;
    this.forgetOutdated();
  }

  append(record: Omit<WalRecord, "savedAt" | "emittedAt"> & { readonly emittedAt?: number }): void {
    this.#guard("append", undefined, () => {
      const savedAt = this.#now();
      const saved = { emittedAt: savedAt, ...record, savedAt };
      const others = this.#read(record.conversationId).filter(({ eventId }) => eventId !== record.eventId);
      const records = [...others, saved];
      if ((others.at(-1)?.seq ?? -1) > record.seq) records.sort(oldestFirst);
      this.#keep(record.conversationId, records.slice(-this.#maxRecords));
      this.#store(saved);
    });
  }

  /** The events that are left, oldest first. */
  read(conversationId: string): WalRecord[] {
    return this.#guard("read", [], () => [...this.#read(conversationId)]);
  }

  /** How full the conversation's log is, from 0 to 1. */
  usage(conversationId: string): number {
    return this.#guard("read", 0, () => this.#read(conversationId).length / this.#maxRecords);
  }

  pruneThroughSeq(conversationId: string, seq: number): void {
    this.#guard("pruneThroughSeq", undefined, () => {
      this.#keep(
        conversationId,
        this.#read(conversationId).filter((record) => record.seq > seq),
      );
    });
  }

  /** Logs of conversations that nobody opened again would fill the storage. */
  forgetOutdated(): void {
    this.#guard("prune", undefined, () => {
      for (const key of storedKeys(this.#storage, keyPrefix)) {
        const record = this.#parse(key);
        if (!record || !this.#isFresh(record)) this.#storage?.removeItem(key);
      }
    });
  }

  #read(conversationId: string): readonly WalRecord[] {
    if (this.#open?.conversationId !== conversationId) {
      const records = storedKeys(this.#storage, `${this.#keyPrefix}${conversationId}:`)
        .flatMap((key) => this.#parse(key) ?? [])
        .filter((record) => record.conversationId === conversationId);
      this.#open = { conversationId, records: records.toSorted(oldestFirst) };
    }
    return this.#open.records.filter((record) => this.#isFresh(record));
  }

  /** Takes all others away. */
  #keep(conversationId: string, records: readonly WalRecord[]): void {
    const kept = new Set(records.map(({ eventId }) => eventId));
    for (const record of this.#open?.records ?? []) {
      if (!kept.has(record.eventId)) this.#storage?.removeItem(this.#keyOf(record));
    }
    this.#open = { conversationId, records };
  }

  #store(record: WalRecord): void {
    try {
      this.#storage?.setItem(this.#keyOf(record), JSON.stringify(record));
      this.#isFull = false;
    } catch (error) {
      if (!this.#isFull) console.warn("[ChatLocalWal] an event has found no room in the storage", error);
      this.#isFull = true;
    }
  }

  #parse(key: string): WalRecord | undefined {
    const value = tryParseJson(this.#storage?.getItem(key) ?? "");
    return isWalRecord(value) ? value : undefined;
  }

  #keyOf({ conversationId, eventId }: WalRecord): string {
    return `${this.#keyPrefix}${conversationId}:${eventId}`;
  }

  #isFresh({ savedAt }: WalRecord): boolean {
    return this.#now() - savedAt <= freshMs;
  }

  /** The log is a help, never a hindrance: without it the stream goes on. */
  #guard<T>(operation: string, otherwise: T, run: () => T): T {
    try {
      return run();
    } catch (error) {
      console.warn(`[ChatLocalWal] ${operation} failed:`, error);
      return otherwise;
    }
  }
}

function oldestFirst(a: WalRecord, b: WalRecord): number {
  return a.seq - b.seq || a.savedAt - b.savedAt;
}

function isWalRecord(value: unknown): value is WalRecord {
  return (
    isRecord(value) &&
    isLogged(String(value.method)) &&
    typeof value.conversationId === "string" &&
    typeof value.eventId === "string" &&
    Number.isSafeInteger(value.seq) &&
    typeof value.emittedAt === "number" &&
    typeof value.savedAt === "number"
  );
}

/** Removes the logs of a user's conversations. */
export function forgetLoggedEvents(userId: string, storage = pageStorage("localStorage")): void {
  forgetStored(storage, `${keyPrefix}${userId}:`);
}
