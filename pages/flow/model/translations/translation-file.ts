import { type CallableEvent, createEvent, sendEvent } from "#/base/callable-event";
import { cell, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import type { LiveFile } from "../live-file";
import { TextVersions } from "../text-versions";
import type { TranslationTable } from "./translation-tables";

/** Texts can't be changed while their file doesn't parse: saving it would lose what stands in it. */
export class UnreadableTextsError extends Error {
  override readonly name = "UnreadableTextsError";

  /** `file` is as people know it, from the package on. */
  constructor(
    readonly file: string,
    cause: Error,
  ) {
    super(`${file} can't be changed until it parses: ${cause.message}`, { cause });
  }
}

/** Ten times what large packages say, in letters. To read more would hold up the window. */
const longestFile = 2_000_000;

/** The texts of a package in one language, as an object over their JSON file. */
export class TranslationFile implements LiveFile {
  readonly path: string;
  /** Setting it fails with an `UnreadableTextsError` while the file doesn't parse, and does nothing in an installed package. */
  readonly table$: Writable<TranslationTable>;
  readonly error$: Readable<Error | undefined>;
  readonly onDidEdit: CallableEvent<void> = createEvent();

  readonly #table$ = cell<TranslationTable>({}, shallowEqual);
  readonly #error$ = cell<Error | undefined>(undefined);
  readonly #versions = new TextVersions();
  /** The whole file: what is no text in it stays as it is. */
  #data: Readonly<Record<string, unknown>> = {};

  constructor(path: string, editable: boolean) {
    this.path = path;
    this.error$ = this.#error$;
    this.table$ = deriveWritable(
      () => this.#table$.value,
      (table) => {
        if (!editable) return;
        const error = this.#error$.peek();
        if (error) throw new UnreadableTextsError(path.split("/").slice(-2).join("/"), error);
        this.#table$.set(table);
        this.#versions.noteEdit();
        sendEvent(this.onDidEdit, undefined);
      },
      shallowEqual,
    );
  }

  takeText(): string | undefined {
    return this.#versions.take(() => {
      const others = Object.entries(this.#data).filter(([, value]) => typeof value !== "string");
      this.#data = { ...Object.fromEntries(others), ...this.#table$.peek() };
      return `${JSON.stringify(this.#data, undefined, 2)}\n`;
    });
  }

  expectText(): (text: string) => void {
    return this.#versions.expect((text) => {
      try {
        if (text.length > longestFile) throw new Error(`It has more than ${longestFile} letters`);
        const data: unknown = JSON.parse(text.trim() || "{}");
        if (!isRecord(data)) throw new Error("The file holds no texts");
        this.#data = data;
        this.#error$.set(undefined);
        // Built from entries, so that a key such as "__proto__" stays a key.
        const texts = Object.entries(data).filter(([, value]) => typeof value === "string");
        this.#table$.set(Object.fromEntries(texts) as TranslationTable);
      } catch (error) {
        this.#error$.set(error as Error);
      }
    });
  }
}
