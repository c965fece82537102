import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { forgetStored, pageStorage, storedKeys } from "#/base/page-storage";
import type { TextStorage } from "#/base/persisted-cell";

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

interface Entry {
  readonly record: WalRecord;
  readonly text: string;
}

const keyPrefix = "zavik-chat-wal:v1:";
const freshMs = 900_000;

/**
 * A log of the newest events of the open conversation, kept on this machine until the service knows that they arrived.
 * After a sudden end of the page it fills in what was not stored yet.
 */
export class ChatLocalWal {
  readonly #keyPrefix: string;
  readonly #storage: TextStorage;
  readonly #disk: Storage | undefined;
  readonly #now: () => number;
  readonly #maxRecords: number;
  /** The log that was used last, so that an event costs no reading of the others. */
  #open: { readonly conversationId: string; readonly entries: readonly Entry[] } | undefined;

  constructor(userId: string, { storage, now, maxRecords = 200 }: WalOptions) {
    this.#keyPrefix = `${keyPrefix}${userId}:`;
    this.#storage = new StorageOrMemory(storage);
    this.#disk = storage;
    this.#now = now;
    this.#maxRecords = maxRecords;
    this.forgetOutdated();
  }

  append(record: Omit<WalRecord, "savedAt" | "emittedAt"> & { readonly emittedAt?: number }): void {
    this.#guard("append", undefined, () => {
      const savedAt = this.#now();
      const saved = { emittedAt: savedAt, ...record, savedAt };
      const others = this.#read(record.conversationId).filter(
        (each) => each.record.eventId !== record.eventId,
      );
      const entries = [...others, { record: saved, text: JSON.stringify(saved) }];
      if ((others.at(-1)?.record.seq ?? -1) > record.seq) {
        entries.sort((a, b) => a.record.seq - b.record.seq || a.record.savedAt - b.record.savedAt);
      }
      this.#write(record.conversationId, entries.slice(-this.#maxRecords));
    });
  }

  /** The events that are left, oldest first. */
  read(conversationId: string): WalRecord[] {
    return this.#guard("read", [], () => this.#read(conversationId).map(({ record }) => record));
  }

  /** How full the conversation's log is, from 0 to 1. */
  usage(conversationId: string): number {
    return this.#guard("read", 0, () => this.#read(conversationId).length / this.#maxRecords);
  }

  pruneThroughSeq(conversationId: string, seq: number): void {
    this.#guard("pruneThroughSeq", undefined, () => {
      const entries = this.#read(conversationId);
      const rest = entries.filter(({ record }) => record.seq > seq);
      if (rest.length < entries.length) this.#write(conversationId, rest);
    });
  }

  /** Logs of conversations that nobody opened again would fill the storage. */
  forgetOutdated(): void {
    this.#guard("prune", undefined, () => {
      for (const key of storedKeys(this.#disk, keyPrefix)) {
        const records = parseRecords(this.#disk?.getItem(key) ?? null);
        if (!records.some((record) => this.#isFresh(record))) this.#disk?.removeItem(key);
      }
    });
  }

  #read(conversationId: string): readonly Entry[] {
    if (this.#open?.conversationId !== conversationId) {
      const text = this.#storage.getItem(this.#keyPrefix + conversationId);
      const entries = parseRecords(text).map((record) => ({ record, text: JSON.stringify(record) }));
      this.#open = { conversationId, entries };
    }
    return this.#open.entries.filter(({ record }) => this.#isFresh(record));
  }

  #write(conversationId: string, entries: readonly Entry[]): void {
    this.#open = { conversationId, entries };
    const key = this.#keyPrefix + conversationId;
    if (entries.length === 0) this.#storage.removeItem(key);
    else this.#storage.setItem(key, `[${entries.map(({ text }) => text).join(",")}]`);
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

function parseRecords(text: string | null): WalRecord[] {
  const stored = tryParseJson(text ?? "");
  if (!Array.isArray(stored)) return [];
  return stored.flatMap((value: unknown) => {
    if (!isWalRecord(value)) return [];
    const { method, conversationId, eventId, seq, emittedAt, savedAt, payload } = value;
    return { method, conversationId, eventId, seq, emittedAt, savedAt, payload };
  });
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

/** Writes to memory once the storage is full, or when there is none. */
class StorageOrMemory implements TextStorage {
  readonly #storage: TextStorage | undefined;
  readonly #memory = new Map<string, string>();
  #usesMemory: boolean;

  constructor(storage: TextStorage | undefined) {
    this.#storage = storage;
    this.#usesMemory = !storage;
  }

  getItem(key: string): string | null {
    return this.#memory.get(key) ?? this.#storage?.getItem(key) ?? null;
  }

  setItem(key: string, text: string): void {
    if (!this.#usesMemory) {
      try {
        this.#storage?.setItem(key, text);
        return;
      } catch (error) {
        this.#usesMemory = true;
        console.warn("[ChatLocalWal] persistent storage full, fallback to memory WAL:", error);
      }
    }
    this.#memory.set(key, text);
  }

  removeItem(key: string): void {
    this.#memory.delete(key);
    this.#storage?.removeItem(key);
  }
}
