import { Cell, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { Format, Formats, ReadAs } from "./format";
import type { RecordSource } from "./record-source";

export type ReadableFields<Table extends Formats> = {
  readonly [Key in keyof Table]: Readable<ReadAs<Table[Key]> | undefined>;
};
export type WritableFields<Table extends Formats> = {
  readonly [Key in keyof Table]: Writable<ReadAs<Table[Key]> | undefined>;
};

/**
 * Binds the fields of a table to a record of a file, each as a cell that is made when somebody first asks for it.
 * Setting a cell edits the file's tree; setting it to nothing removes the key.
 */
export class ManifestRecord<Table extends Formats> {
  readonly $: ReadableFields<Table>;
  /** The same cells. What is set while the file can't be edited is ignored. */
  readonly $$: WritableFields<Table>;

  readonly #table: Table;
  readonly #cells = new Map<string, FieldCell<unknown>>();
  #source: RecordSource;

  constructor(table: Table, source: RecordSource) {
    this.#table = table;
    this.#source = source;
    this.$$ = Object.create(cellsOf(table), { record: { value: this } }) as WritableFields<Table>;
    this.$ = this.$$;
  }

  get source(): RecordSource {
    return this.#source;
  }

  get writable(): boolean {
    return this.#source.writable;
  }

  /** Goes on with the same record in a text that was read anew. */
  rebind(source: RecordSource): void {
    this.#source = source;
    for (const cell of this.#cells.values()) cell.reload();
  }

  /** All of the record's data, with the keys that no table knows. */
  toJSON(): Readonly<Record<string, unknown>> {
    return this.#source.toJSON();
  }

  cell(key: string): FieldCell<unknown> {
    let cell = this.#cells.get(key);
    if (!cell) this.#cells.set(key, (cell = new FieldCell(this, key, this.#table[key]!)));
    return cell;
  }
}

class FieldCell<T> extends Cell<T | undefined> {
  readonly #record: ManifestRecord<Formats>;
  readonly #key: string;
  readonly #format: Format<T>;

  constructor(record: ManifestRecord<Formats>, key: string, format: Format<T>) {
    super(format.read(record.source.read(key)), equalData);
    this.#record = record;
    this.#key = key;
    this.#format = format;
  }

  override get value(): T | undefined {
    return super.value;
  }

  override set value(next: T | undefined) {
    if (this.#record.writable) super.value = next;
  }

  reload(): void {
    const next = this.#format.read(this.#record.source.read(this.#key));
    if (!equalData(this.peek(), next)) super.write(next);
  }

  protected override write(next: T | undefined): void {
    this.#record.source.write(this.#key, next, this.#format);
    super.write(next);
  }
}

const prototypes = new WeakMap<Formats, object>();

/** One getter a field, shared by all records of a kind: a package has thousands. */
function cellsOf(table: Formats): object {
  let prototype = prototypes.get(table);
  if (!prototype) {
    const getters = Object.keys(table).map((key) => [
      key,
      {
        enumerable: true,
        get(this: { readonly record: ManifestRecord<Formats> }) {
          return this.record.cell(key);
        },
      },
    ]);
    prototypes.set(table, (prototype = Object.create(null, Object.fromEntries(getters)) as object));
  }
  return prototype;
}
