/*
 * Plays one computer with several windows, its disk and its table of held names kept in memory.
 * Opening a window yields a Machine whose disk and name calls work on that shared state. Each
 * release wakes the waiting windows, which then try again for the name they want. Closing a window
 * cuts it off from the disk and frees its names.
 */
import type { Dispose } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore, type KeyValueStore } from "#/pages/client/key-value-store";
import type { Machine } from "#/pages/storage/data/machine";

interface Holder {
  readonly windowId: string;
  readonly release: Dispose;
}

/** A machine with several windows, which share its disk and the names that they hold. */
export class StorageMachine {
  readonly records = new Map<string, unknown>();
  readonly #disk = createMemoryStore(this.records);
  readonly #holders = new Map<string, Holder>();
  readonly #waiting: (() => void)[] = [];
  readonly #windows = new Set<string>();

  open(windowId: string): Machine {
    this.#windows.add(windowId);
    const isOpen = () => this.#windows.has(windowId);
    const takeName = async (name: string) => this.#take(name, windowId);
    return {
      windowId,
      kept: new KeptRecords({ database: whileOpen(this.#disk, isOpen), storage: undefined }),
      takeName,
      awaitName: async (name, signal) => {
        for (;;) {
          signal.throwIfAborted();
          // A closed window gets no name even when a release wakes it: it queues again, and the
          // signal is checked on each round.
          const release = isOpen() && this.#take(name, windowId);
          if (release) return release;
          await new Promise<void>((resolve) => this.#waiting.push(resolve));
        }
      },
      heldNames: async () => new Set(this.#holders.keys()),
      openWindows: async () => new Set(this.#windows),
      reconnect: (signal) => sleep(10_000, signal),
    };
  }

  /** However a window ends, it lets go of what it holds. */
  close(windowId: string): void {
    this.#windows.delete(windowId);
    // The holders are copied first, because release deletes from the map during the loop.
    for (const holder of [...this.#holders.values()]) if (holder.windowId === windowId) holder.release();
  }

  #take(name: string, windowId: string): Dispose | undefined {
    if (this.#holders.has(name)) return undefined;
    const holder: Holder = {
      windowId,
      release: () => {
        // Compares the holder itself, not the window, so a late or second call can't free a name
        // that has been taken anew.
        if (this.#holders.get(name) !== holder) return;
        this.#holders.delete(name);
        // The list is emptied before anyone wakes, since the waiters that miss their name push
        // themselves again.
        for (const wake of this.#waiting.splice(0)) wake();
      },
    };
    this.#holders.set(name, holder);
    return holder.release;
  }
}

/** What a page that has ended would still write never comes to the disk. */
function whileOpen(disk: KeyValueStore<unknown>, isOpen: () => boolean): KeyValueStore<unknown> {
  // It never settles, so the code of an ended page stops at its await and sees no error either.
  const never = new Promise<never>(() => {});
  return {
    get: (key) => (isOpen() ? disk.get(key) : never),
    values: () => (isOpen() ? disk.values() : never),
    change: (...changes) => (isOpen() ? disk.change(...changes) : never),
    update: (...update) => (isOpen() ? disk.update(...update) : never),
  };
}
