import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import type { Part } from "./join-parts";

/** Coordinates belong together. */
const singleValues: ReadonlySet<string> = new Set(["rfNode"]);

/** A value of a layout, or of a package's texts. */
export class JsonPart implements Part<JsonPart> {
  readonly hasNames = true;

  constructor(
    readonly name: string,
    readonly value: unknown,
    /** Comments have a text that stands nowhere else. */
    readonly isThing = false,
  ) {}

  get entries(): ReadonlyMap<string, JsonPart> | undefined {
    const { name, value } = this;
    if (!isRecord(value) || singleValues.has(name)) return undefined;
    const parts = Object.entries(value).map(
      ([key, entry]) => new JsonPart(key, entry, name === "commentNodes"),
    );
    return new Map(parts.map((part) => [part.name, part]));
  }

  get content(): string {
    return typeof this.value === "string" ? this.value : JSON.stringify(this.value, undefined, 2);
  }

  equals(other: JsonPart): boolean {
    return equalData(this.value, other.value);
  }

  /** Who only moves a comment has no need of it. */
  says(other: JsonPart): boolean {
    const withoutLook = ({ value }: JsonPart) =>
      this.isThing && isRecord(value) ? { title: value["title"], content: value["content"] } : value;
    return equalData(withoutLook(this), withoutLook(other));
  }

  joinedWith(_other: JsonPart, _base: JsonPart | undefined, entries?: readonly JsonPart[]): JsonPart {
    if (!entries) return this;
    const value = Object.fromEntries(entries.map(({ name, value: own }) => [name, own]));
    return new JsonPart(this.name, value, this.isThing);
  }
}
