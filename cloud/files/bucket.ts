import { createHash, randomUUID } from "node:crypto";
import { mkdirSync } from "node:fs";
import { readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { HttpError } from "../http/http-error";
import type { CloudContext } from "../service";
import { StoreRefusal } from "./store-refusal";

export interface StoredObject {
  readonly size: number;
  readonly type: string;
  readonly etag: string;
  /** Milliseconds since the epoch. */
  readonly changedAt: number;
  /** The file with its content; copies share one. */
  readonly content: string;
}

interface PartedUpload {
  readonly key: string;
  readonly type: string;
  /** The files with what has come, by the number of the part. */
  readonly parts: Readonly<Record<string, { readonly content: string; readonly etag: string }>>;
}

/** The objects of all users by their keys, and those that come in parts. */
export class Bucket {
  readonly objects: Map<string, StoredObject>;
  readonly uploads: Map<string, PartedUpload>;

  readonly #folder: string;
  readonly #clock: CloudContext["clock"];

  constructor({ state, clock }: CloudContext, folder: string) {
    this.objects = state.collection("bucket-objects");
    this.uploads = state.collection("bucket-uploads");
    this.#folder = folder;
    this.#clock = clock;
    mkdirSync(folder, { recursive: true });
  }

  /** `isNew` keeps what is there already, as it does wherever something is stored. */
  async put(key: string, type: string, bytes: Buffer, isNew = false): Promise<StoredObject> {
    const { content, etag } = await this.#write(bytes);
    if (isNew) this.requireNew(key);
    const object = { size: bytes.length, type, etag, changedAt: this.#clock.now(), content };
    this.objects.set(key, object);
    return object;
  }

  copy(from: string, to: string, isNew = false): StoredObject {
    const object = { ...this.find(from), changedAt: this.#clock.now() };
    if (isNew) this.requireNew(to);
    this.objects.set(to, object);
    return object;
  }

  requireNew(key: string): void {
    if (!this.objects.has(key)) return;
    const message = "The object you specified already exists and can not be overwritten.";
    throw new StoreRefusal(409, message, "FileAlreadyExists");
  }

  find(key: string): StoredObject {
    const object = this.objects.get(key);
    if (!object) throw new HttpError(404, `There is no "${key}"`, "NoSuchKey");
    return object;
  }

  pathOf({ content }: Pick<StoredObject, "content">): string {
    return join(this.#folder, content);
  }

  begin(key: string, type: string): string {
    const id = randomUUID();
    this.uploads.set(id, { key, type, parts: {} });
    return id;
  }

  async putPart(id: string, number: string, bytes: Buffer): Promise<string> {
    this.#upload(id);
    const part = await this.#write(bytes);
    const upload = this.#upload(id); // others came meanwhile
    this.uploads.set(id, { ...upload, parts: { ...upload.parts, [number]: part } });
    return part.etag;
  }

  /** Puts the parts together that are named, each with its tag in quotation marks. */
  async complete(
    id: string,
    named: readonly { readonly number: string; readonly tag: string | undefined }[],
    isNew = false,
  ): Promise<StoredObject> {
    const { key, type, parts } = this.#upload(id);
    const wrong = named.find(({ number, tag }) => tag !== `"${parts[number]?.etag}"`);
    if (wrong) throw new HttpError(400, `Part ${wrong.number} is missing or has another tag`, "InvalidPart");
    const bytes = await Promise.all(named.map(({ number }) => readFile(this.pathOf(parts[number]!))));
    const object = await this.put(key, type, Buffer.concat(bytes), isNew);
    await this.abandon(id);
    return object;
  }

  async abandon(id: string): Promise<void> {
    const { parts } = this.#upload(id);
    this.uploads.delete(id);
    await Promise.all(Object.values(parts).map((part) => rm(this.pathOf(part), { force: true })));
  }

  /**
   * What lies below a prefix, in order, a page at a time. What shares a name up to the delimiter counts once, and comes
   * without an object.
   */
  list(prefix: string, delimiter: string, marker: string, most: number) {
    const entries = new Map<string, StoredObject | undefined>();
    for (const [key, object] of this.objects) {
      if (!key.startsWith(prefix)) continue;
      const end = delimiter ? key.indexOf(delimiter, prefix.length) : -1;
      const name = end < 0 ? key : key.slice(0, end + delimiter.length);
      if (name > marker) entries.set(name, end < 0 ? object : undefined);
    }
    const sorted = [...entries].toSorted(([a], [b]) => (a < b ? -1 : 1));
    return { entries: sorted.slice(0, most), next: sorted.length > most ? sorted[most - 1]![0] : undefined };
  }

  #upload(id: string): PartedUpload {
    const upload = this.uploads.get(id);
    if (!upload) throw new HttpError(404, "There is no such upload", "NoSuchUpload");
    return upload;
  }

  async #write(bytes: Buffer): Promise<{ readonly content: string; readonly etag: string }> {
    const content = randomUUID();
    await writeFile(join(this.#folder, content), bytes);
    return { content, etag: createHash("md5").update(bytes).digest("hex").toUpperCase() };
  }
}
