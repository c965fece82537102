import { type Document, isMap, isSeq, type YAMLMap, type YAMLSeq } from "yaml";
import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf } from "#/base/read-fields";
import { copyOf } from "../yaml/yaml-layout";
import { data, type Format } from "./format";
import { createDataNode, findPair, readKey, writeKey, writeNode } from "./yaml-edit";

/** One record of a manifest, wherever its data lies. */
export interface RecordSource {
  readonly writable: boolean;
  has(key: string): boolean;
  /** The data under a key, or nothing. */
  read(key: string): unknown;
  /** Only for a writable source. */
  write<T>(key: string, value: T | undefined, format: Format<T>): void;
  /** The record under a key, if there is one. */
  recordAt(key: string): RecordSource | undefined;
  /** The records of the list under a key; its other entries are left out. */
  recordsAt(key: string): readonly RecordSource[];
  toJSON(): Readonly<Record<string, unknown>>;
  /** The record for another place, with its comments and the spelling of its values. */
  copy(): object;
}

/** A record of plain data: of an installed package, or of a file that doesn't parse. */
export class PlainSource implements RecordSource {
  readonly writable = false;
  readonly #data: Readonly<Record<string, unknown>>;

  constructor(data: unknown) {
    this.#data = fieldsOf(data);
  }

  has(key: string): boolean {
    return Object.hasOwn(this.#data, key);
  }

  read(key: string): unknown {
    return this.has(key) ? this.#data[key] : undefined;
  }

  write(): void {
    throw new Error("This manifest can't be edited");
  }

  recordAt(key: string): RecordSource | undefined {
    const value = this.read(key);
    return isRecord(value) ? new PlainSource(value) : undefined;
  }

  recordsAt(key: string): readonly RecordSource[] {
    return listOf(this.read(key)).map((entry) => new PlainSource(entry));
  }

  toJSON(): Readonly<Record<string, unknown>> {
    return this.#data;
  }

  copy(): object {
    return this.#data;
  }
}

/** A record in the tree of a file. Every write changes the tree in place and is told to `onWrite`. */
export class YamlSource implements RecordSource {
  readonly writable = true;
  readonly map: YAMLMap;
  readonly #document: Document;
  readonly #onWrite: () => void;

  constructor(document: Document, map: YAMLMap, onWrite: () => void) {
    this.#document = document;
    this.map = map;
    this.#onWrite = onWrite;
  }

  has(key: string): boolean {
    return findPair(this.map, key) !== undefined;
  }

  read(key: string): unknown {
    return readKey(this.#document, this.map, key);
  }

  write<T>(key: string, value: T | undefined, format: Format<T>): void {
    writeKey(this.#document, this.map, key, value, format);
    this.#onWrite();
  }

  /** Makes the record hold this data and nothing else. */
  replace(value: object): void {
    writeNode(this.#document, this.map, value, data);
    this.#onWrite();
  }

  recordAt(key: string): YamlSource | undefined {
    const value = findPair(this.map, key)?.value;
    return isMap(value) ? this.#at(value) : undefined;
  }

  recordsAt(key: string): readonly YamlSource[] {
    return (
      this.#listAt(key)
        ?.items.filter((item) => isMap(item))
        .map((map) => this.#at(map)) ?? []
    );
  }

  /** Adds the fields of a record that has none in common with this one. */
  extend(record: object): void {
    this.map.items.push(...(createDataNode(this.#document, record) as YAMLMap).items);
    this.#onWrite();
  }

  /** Appends records to the list under a key. */
  append(key: string, records: readonly object[]): void {
    let list = this.#listAt(key);
    if (!list) {
      list = this.#document.createNode([]) as YAMLSeq;
      const pair = findPair(this.map, key);
      if (pair) pair.value = list;
      else this.map.items.push(this.#document.createPair(key, list));
    }
    list.items.push(...records.map((record) => createDataNode(this.#document, record)));
    this.#onWrite();
  }

  /** Takes records out of the list under a key; whatever else stands there stays. */
  remove(key: string, records: readonly RecordSource[]): void {
    const list = this.#listAt(key);
    const leaving = new Set<unknown>(records.map((record) => (record as YamlSource).map));
    if (list) list.items = list.items.filter((item) => !leaving.has(item));
    this.#onWrite();
  }

  toJSON(): Readonly<Record<string, unknown>> {
    return this.map.toJS(this.#document) as Readonly<Record<string, unknown>>;
  }

  copy(): object {
    return copyOf(this.map);
  }

  #at(map: YAMLMap): YamlSource {
    return new YamlSource(this.#document, map, this.#onWrite);
  }

  #listAt(key: string): YAMLSeq | undefined {
    const value = findPair(this.map, key)?.value;
    return isSeq(value) ? value : undefined;
  }
}
