import { deepEqual } from "#/base/equality";
import { needed, recordReader } from "#/base/read-fields";
import { KeptRecords } from "#/pages/client/kept-records";
import { openWindows, windowId } from "#/pages/client/open-windows";
import { type AppletData, readAppletData } from "./applet-data";

const readChange = recordReader({ before: needed(readAppletData), after: needed(readAppletData) });

interface Surroundings {
  readonly kept?: KeptRecords;
  readonly windowId?: string;
  readonly openWindows?: () => Promise<ReadonlySet<string>>;
}

/** Keeps what a user has changed in applets on this machine until the service has it: also when the program is killed. */
export class UntakenApplets {
  readonly #prefix: string;
  readonly #kept: KeptRecords;
  readonly #windowId: string;
  readonly #openWindows: () => Promise<ReadonlySet<string>>;

  constructor(userId: string, surroundings: Surroundings = {}) {
    this.#prefix = `zavik-applet-untaken:${userId}:`;
    this.#kept = surroundings.kept ?? new KeptRecords();
    this.#windowId = surroundings.windowId ?? windowId;
    this.#openWindows = surroundings.openWindows ?? openWindows;
  }

  /** Takes the place of what is kept of the applet. There is nothing to keep when it is as the service had it before. */
  keep(before: AppletData, after: AppletData): void {
    if (deepEqual(before, after)) this.remove(after.id);
    else void this.#kept.change({ entering: [[this.#keyOf(after.id), { before, after }]] });
  }

  remove(id: string): void {
    void this.#kept.change({ leaving: [this.#keyOf(id)] });
  }

  /** Hands over what pages that have ended have left. Whoever takes it keeps it from now on. */
  async take(takeOver: (before: AppletData, after: AppletData) => void): Promise<void> {
    const records = await this.#kept.read(this.#prefix);
    if (records.size === 0) return;
    const windows = await this.#openWindows();
    const left = [...records].filter(([key]) => !windows.has(key.slice(this.#prefix.length).split(":")[0]!));
    for (const [, record] of left) {
      const change = readChange(record);
      if (change) takeOver(change.before, change.after);
    }
    void this.#kept.change({ leaving: left.map(([key]) => key) });
  }

  #keyOf(id: string): string {
    return `${this.#prefix}${this.#windowId}:${id}`;
  }
}
