import type { CallableEvent } from "#/base/callable-event";
import type { Readable } from "#/base/cell";

/**
 * A file that lives in the page as an object: a manifest, or a table of translations. It knows neither disk nor cloud.
 * Whoever opened it saves its text after `onDidEdit` and tells it of changes from outside.
 */
export interface LiveFile {
  readonly path: string;
  /** Why the text doesn't parse. Until it does, the file can't be edited, so there is nothing to save. */
  readonly error$: Readable<Error | undefined>;
  /** After each edit made in the page, and never because of a text from outside. */
  readonly onDidEdit: CallableEvent<void>;
  /** The text to save, for the producer of a save queue; nothing when nobody has edited since it was last taken. */
  takeText(): string | undefined;
  /**
   * Call it before the file is read, and call the answer with the text that was read. What has been edited in the page
   * since then is newer, so then the text from outside is left aside.
   */
  expectText(): (text: string) => void;
}
