import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import type { Part } from "./join-parts";

/** A value of a layout, or of a package's texts. */
export class JsonPart implements Part<JsonPart> {
  readonly hasNames = true;
  readonly name: string;
  readonly value: unknown;

  constructor(name: string, value: unknown) {
    this.name = name;
    this.value = value;
  }

  get entries(): ReadonlyMap<string, JsonPart> | undefined {
    const { name, value } = this;
    // Coordinates belong together.
    if (!isRecord(value) || name === "rfNode") return undefined;
    return new Map(Object.entries(value).map(([key, entry]) => [key, new JsonPart(key, entry)]));
  }

  get emptied(): JsonPart | undefined {
    return this.entries && !this.isThing ? new JsonPart(this.name, {}) : undefined;
  }

  /** A window that doesn't show a node has no place for it, and takes none away from others. */
  get isThing(): boolean {
    return isRecord(this.value) && "rfNode" in this.value;
  }

  get content(): string {
    return typeof this.value === "string" ? this.value : JSON.stringify(this.value, undefined, 2);
  }

  equals(other: JsonPart): boolean {
    return equalData(this.value, other.value);
  }

  says(other: JsonPart): boolean {
    return this.equals(other);
  }

  joinedWith(_other: JsonPart, _base: JsonPart | undefined, entries?: readonly JsonPart[]): JsonPart {
    if (!entries) return this;
    return new JsonPart(this.name, Object.fromEntries(entries.map(({ name, value }) => [name, value])));
  }
}
