import { attempt } from "./attempt";
import { cell, type Readable } from "./cell";
import { createTurns } from "./in-turn";
import { trackLifetime } from "./leaks";
import type { Disposable } from "./lifetime";
import { noop } from "./noop";
import { isPathInside } from "./posix-path";
import { growingPause } from "./retry";

/** How far the changes are on their way, all files taken together. A failed one stays queued and is sent again. */
export type SaveState =
  | { readonly kind: "clean" }
  | { readonly kind: "waiting" }
  | { readonly kind: "sending" }
  | { readonly kind: "failed"; readonly error: Error };

/** The newest texts of changed files by path. Null stands for a file that is to go. */
export type FileChanges = ReadonlyMap<string, string | null>;

interface SaveQueueOptions {
  /** Brings all changes to where they are kept, or fails. What failed comes again, so it must bear repetition. */
  readonly send: (changes: FileChanges) => Promise<unknown>;
  /** How long after the last text all of them go out together, in milliseconds. */
  readonly gatherMs?: number;
  /** Gets each text as soon as it is known, and tells whether it is new. */
  readonly accept?: (path: string, text: string | null) => boolean;
}

const retryPauses = { pauseMs: 2000, maxPauseMs: 60_000 };
/** How long edits that follow each other without a pause may wait to be collected. */
const patienceMs = 500;

/** Brings changed texts to where they are kept: one queue for all files that belong together, the newest text of each. */
export class SaveQueue implements Disposable {
  readonly state$: Readable<SaveState>;

  readonly #state$ = cell<SaveState>({ kind: "clean" }, isSameState);
  readonly #options: SaveQueueOptions;
  /** Nothing overtakes: what failed is queued again before newer texts go out. */
  readonly #inTurn = createTurns();
  readonly #untrack = trackLifetime("A save queue");
  readonly #producers = new Map<string, Producer>();
  #texts = new Map<string, string | null>();
  #sending: Map<string, string | null> | undefined;
  #timer: Timer;
  #error: Error | undefined;
  #failures = 0;
  #muted = false;
  #disposed = false;

  constructor(options: SaveQueueOptions) {
    this.#options = options;
    this.state$ = this.#state$;
  }

  /** All that isn't safe yet, as far as it is known. */
  get unsaved(): FileChanges {
    return new Map([...(this.#sending ?? []), ...this.#texts]);
  }

  /**
   * Asks `produce` for the text when nothing has been scheduled for this path for `delay` milliseconds, or at the next
   * flush; while edits go on, every half second. Of several producers only the newest is asked. One that answers nothing
   * has nothing to save; null removes the file.
   */
  schedule(path: string, produce: Producer["produce"], delay: number): void {
    if (this.#disposed) return;
    const now = Date.now();
    const former = this.#producers.get(path);
    clearTimeout(former?.timer);
    const deadline = former?.deadline ?? now + Math.max(delay, patienceMs);
    const timer = setTimeout(() => this.collect(path), Math.min(delay, deadline - now));
    this.#producers.set(path, { produce, timer, deadline });
    this.#tellState();
  }

  /** Asks for scheduled texts now, so that others can read them. They are sent no earlier for that. */
  collect(path?: string): void {
    const paths = path === undefined ? [...this.#producers.keys()] : [path];
    this.#tellNew(paths.filter((own) => this.#collect(own)).length > 0);
  }

  /** Takes texts that are there at once. Collect before: who still holds one back for these files has an older one. */
  write(changes: FileChanges): void {
    if (this.#disposed) return;
    this.#tellNew([...changes].filter(([path, text]) => this.#accept(path, text)).length > 0);
  }

  /** Saves at once, one file or all, and answers when they are safe. Fails when they are not; then they stay queued. */
  async flush(path?: string): Promise<void> {
    this.collect(path);
    this.#error = undefined;
    await this.#inTurn(async () => {
      const isWaiting = path === undefined ? this.#texts.size > 0 : this.#texts.has(path);
      if (isWaiting && this.#muted) throw new Error("The changes are held back");
      if (isWaiting) await this.#send();
    });
  }

  /**
   * Puts these texts in the place of all that isn't safe yet: it was joined with what others have saved. Collect before.
   * What is on its way, if anything is, counts as these from now on.
   */
  replace(changes: FileChanges): void {
    if (this.#sending) {
      this.#sending = new Map(changes);
      this.#texts = new Map();
    } else {
      this.#texts = new Map(changes);
      this.#sendIn(this.#options.gatherMs);
    }
    this.#tellState();
  }

  /** Runs a step while nothing is on its way: what it reads there is as new as what was saved. */
  between<T>(step: () => Promise<T>): Promise<T> {
    return this.#inTurn(step);
  }

  /** Forgets the changes of a file, or of all below a folder: they would bring back what was deleted. */
  cancel(path?: string): void {
    const isMeant = (own: string) => path === undefined || own === path || isPathInside(own, path);
    for (const [own, { timer }] of this.#producers) {
      if (!isMeant(own)) continue;
      clearTimeout(timer);
      this.#producers.delete(own);
    }
    // Of what is being sent, nothing comes again.
    for (const texts of [this.#texts, this.#sending]) {
      for (const own of texts?.keys() ?? []) if (isMeant(own)) texts?.delete(own);
    }
    this.#tellState();
  }

  /** Holds everything back until `unmute`; nothing is lost. */
  mute(): void {
    this.#muted = true;
    clearTimeout(this.#timer);
  }

  unmute(): void {
    this.#muted = false;
    this.#sendIn(this.#options.gatherMs);
  }

  /** Drops what isn't safe yet: flush before. */
  dispose(): void {
    this.#disposed = true;
    this.cancel();
    clearTimeout(this.#timer);
    this.#untrack?.();
  }

  /** Answers whether it was something new. */
  #collect(path: string): boolean {
    const producer = this.#producers.get(path);
    if (!producer) return false;
    clearTimeout(producer.timer);
    this.#producers.delete(path);
    let isNew = false;
    attempt(`[SaveQueue] ${path} could not be written`, () => {
      const text = producer.produce();
      isNew = text !== undefined && this.#accept(path, text);
    });
    return isNew;
  }

  #accept(path: string, text: string | null): boolean {
    const former = this.#texts.get(path);
    // Whoever accepts it may go on writing.
    this.#texts.set(path, text);
    if (this.#options.accept?.(path, text) !== false) return true;
    if (former === undefined) this.#texts.delete(path);
    else this.#texts.set(path, former);
    return false;
  }

  #tellNew(isNew: boolean): void {
    if (isNew) this.#sendIn(this.#options.gatherMs);
    this.#tellState();
  }

  #sendIn(delay = 0): void {
    clearTimeout(this.#timer);
    if (this.#muted || this.#disposed || this.#texts.size === 0) return;
    this.#timer = setTimeout(() => {
      void this.#inTurn(async () => {
        if (!this.#muted && this.#texts.size > 0) await this.#send().catch(noop);
      });
    }, delay);
  }

  async #send(): Promise<void> {
    // What belongs together, such as a node and its place, goes together.
    this.collect();
    clearTimeout(this.#timer);
    this.#sending = this.#texts;
    this.#texts = new Map();
    this.#tellState();
    try {
      await this.#options.send(new Map(this.#sending));
      this.#failures = 0;
      this.#error = undefined;
      this.#sendIn(this.#options.gatherMs);
    } catch (error) {
      this.#texts = new Map([...this.#sending, ...this.#texts]);
      this.#error = error as Error;
      this.#sendIn(growingPause(++this.#failures, retryPauses));
      throw error;
    } finally {
      this.#sending = undefined;
      this.#tellState();
    }
  }

  #tellState(): void {
    const isWaiting = this.#texts.size + this.#producers.size > 0;
    if (!isWaiting && !this.#sending) this.#error = undefined;
    if (this.#error) this.#state$.set({ kind: "failed", error: this.#error });
    else this.#state$.set({ kind: this.#sending ? "sending" : isWaiting ? "waiting" : "clean" });
  }
}

type Timer = ReturnType<typeof setTimeout> | undefined;

interface Producer {
  readonly produce: () => string | null | undefined;
  readonly timer: Timer;
  /** When it is asked at the latest. */
  readonly deadline: number;
}

function isSameState(a: SaveState, b: SaveState): boolean {
  return a.kind === "failed" && b.kind === "failed" ? a.error === b.error : a.kind === b.kind;
}
