import { cell, type Readable } from "#/base/cell";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import type { KeptRecords } from "#/pages/client/kept-records";
import type { GaveWay } from "./join/join-files";

/** Enough for a notice that somebody reads. */
const maxValues = 100;

/**
 * The values of a project that gave way, until its user has seen them. Some do so while nobody has the project open, so they
 * are kept on this machine.
 */
export class LostValues {
  readonly $: Readable<readonly GaveWay[]>;

  readonly #values$ = cell<readonly GaveWay[]>([]);
  readonly #kept: KeptRecords;
  readonly #key: string;

  constructor(userId: string, projectId: string, kept: KeptRecords) {
    this.$ = this.#values$;
    this.#kept = kept;
    this.#key = `zavik-project-lost:${userId}:${projectId}`;
  }

  /** Shows what was lost while nobody looked. */
  async load(): Promise<void> {
    const records = await this.#kept.read(this.#key);
    const before = readValues(records.get(this.#key));
    if (before.length > 0) this.#values$.set([...before, ...this.#values$.peek()]);
  }

  add(values: readonly GaveWay[]): void {
    if (values.length === 0) return;
    this.#values$.set([...this.#values$.peek(), ...values].slice(-maxValues));
    void this.#kept.update(this.#key, (records) => ({
      entering: [[this.#key, [...readValues(records.get(this.#key)), ...values].slice(-maxValues)]],
    }));
  }

  /** The user has seen them, or the project is gone. */
  clear(): void {
    this.#values$.set([]);
    void this.#kept.change({ leaving: [this.#key] });
  }
}

function readValues(record: unknown): readonly GaveWay[] {
  return listOf(record).flatMap((value) => {
    const fields = fieldsOf(value);
    const path = textOf(fields["path"]);
    const place = listOf(fields["place"]).flatMap((key) => textOf(key) ?? []);
    return path === undefined ? [] : [{ path, place, value: textOf(fields["value"]) }];
  });
}
