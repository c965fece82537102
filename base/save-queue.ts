import type { Readable } from "./cell";

/** How far the changes are on their way, all files taken together. A failed one stays queued and is sent again. */
export type SaveState =
  | { readonly kind: "clean" }
  | { readonly kind: "waiting" }
  | { readonly kind: "sending" }
  | { readonly kind: "failed"; readonly error: Error };

/** Brings changed texts to where they are kept: one queue for all files that belong together, the newest text of each. */
export interface SaveQueue {
  readonly state$: Readable<SaveState>;
  /**
   * Asks `produce` for the text when nothing has been scheduled for this path for `delay` milliseconds, or at the next
   * flush. Of several producers only the newest is asked. One that answers nothing has nothing to save.
   */
  schedule(path: string, produce: () => string | undefined, delay: number): void;
  /** Saves at once, one file or all, and answers when they are safe. Fails when they are not; then they stay queued. */
  flush(path?: string): Promise<void>;
  /** Forgets the changes of a file, or of all below a folder: they would bring back what was deleted. */
  cancel(path?: string): void;
  /** Holds everything back until `unmute`; nothing is lost. */
  mute(): void;
  unmute(): void;
}
