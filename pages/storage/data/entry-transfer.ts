import { ConnectionError } from "#/pages/client/connection-error";
import { RequestError } from "#/pages/client/request-error";
import { deletePaths, listObjects, refusalToDelete } from "./change-entries";
import { EntryNameError, freeNameCandidates, stemOf } from "./entry-name";
import { folderOf, nameOf } from "./file-entry";
import { uploadName } from "./free-names";
import { inBatches } from "./in-batches";
import type { Machine } from "./machine";
import type { ListedObject, ObjectStorage } from "./object-storage";

/** A file or folder that gets another path. A folder's paths end with "/". */
export interface Step {
  readonly from: string;
  readonly to: string;
}

type ObjectsByPath = ReadonlyMap<string, ListedObject>;

const copiesAtOnce = 100;

/**
 * Copies what lies at one path to another one, and deletes an original only while its copy is the same. It looks anew what is
 * there each time that it runs: so it can go on after whatever has ended it.
 */
export class EntryTransfer {
  readonly #storage: ObjectStorage;
  readonly #heldNames: Machine["heldNames"];
  readonly #step: Step;
  readonly #signal: AbortSignal;
  /** Something may have been copied already. */
  #hasBegun: boolean;
  /** Where the copies of some originals are. Somebody else may have put a file where one was to go. */
  readonly #places = new Map<string, string>();
  /** The tags of what was copied, by its place. */
  readonly #copied = new Map<string, string>();

  constructor(
    storage: ObjectStorage,
    { heldNames }: Pick<Machine, "heldNames">,
    step: Step,
    { signal, hasBegun }: { readonly signal: AbortSignal; readonly hasBegun: boolean },
  ) {
    this.#storage = storage;
    this.#heldNames = heldNames;
    this.#step = step;
    this.#signal = signal;
    this.#hasBegun = hasBegun;
  }

  /** Answers where the file or folder is then. */
  async run(): Promise<string> {
    const { from, to } = this.#step;
    for (;;) {
      const [copies, originals] = await this.#look();
      this.#signal.throwIfAborted();
      if (originals.length === 0) {
        if (!this.#hasBegun) throw new EntryNameError("gone", nameOf(from));
        return this.#places.get(from) ?? to;
      }
      this.#hasBegun = true;
      const missing = originals.filter((original) => !isSame(copies.get(this.#placeOf(original)), original));
      if (missing.length > 0) {
        await inBatches(missing, copiesAtOnce, (original) => this.#copy(original, copies));
      } else {
        // What comes to an original's place from now on is another file.
        this.#copied.clear();
        const place = this.#placeOf(originals[0]!);
        const kept = await deletePaths(
          this.#storage,
          originals.map(({ path }) => path),
        );
        if (kept.length > 0) throw refusalToDelete(kept);
        if (!from.endsWith("/")) return place;
      }
    }
  }

  /** Removes the copies of what can't go, so that it is in one place only. */
  async undo(): Promise<void> {
    const [copies, originals] = await this.#look();
    const places = originals
      .filter((original) => isSame(copies.get(this.#placeOf(original)), original))
      .map((original) => this.#placeOf(original));
    await deletePaths(this.#storage, places);
  }

  async #copy(original: ListedObject, copies: ObjectsByPath): Promise<void> {
    this.#signal.throwIfAborted();
    const wish = this.#wishOf(original);
    for (const name of freeNameCandidates(nameOf(wish))) {
      const place = original.path.endsWith("/") ? wish : folderOf(wish) + name;
      const found = copies.get(place);
      const isOurs = found && this.#copied.get(place) === found.tag;
      if (found && !isOurs && !isSame(found, original)) continue;
      this.#places.set(original.path, place);
      this.#copied.set(place, original.tag);
      if (!isSame(found, original)) await this.#copyTo(place, original, !found);
      return;
    }
    throw new EntryNameError("taken", nameOf(wish));
  }

  async #copyTo(place: string, original: ListedObject, isNew: boolean): Promise<void> {
    try {
      await this.#storage.copy(original.path, place, { isNew });
    } catch (error) {
      // Something has come there, or the original has gone. The next look tells.
      const isOutOfDate =
        error instanceof EntryNameError || (error instanceof RequestError && error.status === 404);
      if (!isOutOfDate) throw error;
      this.#copied.delete(place);
    }
  }

  #look(): Promise<[ObjectsByPath, readonly ListedObject[]]> {
    return Promise.all([
      this.#hasBegun ? this.#listCopies() : new Map<never, never>(),
      this.#listOriginals(),
    ]);
  }

  /** What is still being uploaded stays: after a lost answer it would come a second time. */
  async #listOriginals(): Promise<readonly ListedObject[]> {
    const { from } = this.#step;
    const isFolder = from.endsWith("/");
    const found = isFolder
      ? await listObjects(this.#storage, { prefix: from })
      : (await this.#storage.list({ prefix: from, limit: 1 })).objects.filter(({ path }) => path === from);
    const held = await this.#heldNames();
    const originals = found.filter(({ path }) => !held.has(uploadName(path)));
    if (!isFolder && originals.length < found.length)
      throw new ConnectionError(`${from} is still on its way`);
    return originals;
  }

  /** Also those that had to take another name. */
  async #listCopies(): Promise<ObjectsByPath> {
    const { to } = this.#step;
    const query = to.endsWith("/")
      ? { prefix: to }
      : { prefix: folderOf(to) + stemOf(nameOf(to)), isFlat: true };
    return new Map((await listObjects(this.#storage, query)).map((object) => [object.path, object]));
  }

  #wishOf({ path }: ListedObject): string {
    return this.#step.to + path.slice(this.#step.from.length);
  }

  #placeOf(original: ListedObject): string {
    return this.#places.get(original.path) ?? this.#wishOf(original);
  }
}

/** What marks a folder has no content. */
function isSame(copy: ListedObject | undefined, { path, size, tag }: ListedObject): boolean {
  return copy !== undefined && (path.endsWith("/") || (copy.size === size && copy.tag === tag));
}
