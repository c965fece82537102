/*
 * Saves a list of conversation cursors as JSON under one storage key and reads it back. Changes
 * are reported through schedulePersist, which leaves the writing to persistNow; what is written is
 * pulled from the cursors callback at that moment, not when the change was reported. Errors thrown
 * on the way end as warnings, so callers carry on without saved cursors.
 */
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import type { Dispose } from "#/base/lifetime";
import type { TextStorage } from "#/base/persisted-cell";
import type { StreamCursor } from "#/contracts/chat-socket";
import type { Clock } from "#/pages/client/clock";

interface PersistenceOptions {
  readonly storageKey: string;
  readonly storage: TextStorage | undefined;
  readonly clock: Clock;
  readonly cursors: () => readonly StreamCursor[];
}

const PERSIST_INTERVAL_MS = 500;

/** Keeps how far each conversation was received, so that a reload of the page goes on where it stopped. */
export class CursorPersistence {
  readonly #options: PersistenceOptions;
  #stopTimer: Dispose | undefined;

  constructor(options: PersistenceOptions) {
    this.#options = options;
  }

  restore(): StreamCursor[] {
    const { storage, storageKey } = this.#options;
    try {
      const stored = tryParseJson(storage?.getItem(storageKey) ?? "");
      return Array.isArray(stored) ? stored.filter(isCursor) : [];
    } catch (error) {
      console.warn("[CursorPersistence] Failed to restore cursors:", error);
      return [];
    }
  }

  /** Soon, and once for all that changes until then. */
  schedulePersist(): void {
    // A timer that runs already is kept, not restarted: changes at 0, 200 and 400 ms lead to one
    // write at 500 ms.
    this.#stopTimer ??= this.#options.clock.after(PERSIST_INTERVAL_MS, () => this.persistNow());
  }

  persistNow(): void {
    this.#stopTimer?.();
    // This matters after the timer has fired too, since schedulePersist starts no new one while
    // the field is set.
    this.#stopTimer = undefined;
    const { storage, storageKey, cursors } = this.#options;
    try {
      const current = cursors();
      if (current.length > 0) storage?.setItem(storageKey, JSON.stringify(current));
      else storage?.removeItem(storageKey);
    } catch (error) {
      console.warn("[CursorPersistence] Failed to persist cursors:", error);
    }
  }
}

/**
 * Safe integers include -1, but neither 1.5 nor NaN.
 */
function isCursor(value: unknown): value is StreamCursor {
  return isRecord(value) && typeof value.conversationId === "string" && Number.isSafeInteger(value.lastSeq);
}
