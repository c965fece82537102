/*
 * Plays random days in a file storage, one for each seed, and checks what is left when all has
 * come to rest. `Day` picks actions and windows by the seeded random numbers of its world, lets
 * fake time pass between them, and keeps account of the contents that arrived or were thrown away.
 * Contents are known by their MD5 tags, since names and places change. The test plays 25 steps,
 * calls `rest`, and then compares the account, the storage and what the windows show; before
 * `rest`, unfinished work would make them differ.
 */
import { createHash } from "node:crypto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "#/cloud/test-cloud";
import { folderOf, isFolder } from "#/pages/storage/data/file-entry";
import { StorageService } from "./storage-service";
import { calm, type StorageWindow, StorageWorld } from "./storage-world";

/** As many as one likes: SEEDS=5000 FROM=1 npx vitest run --project app test/random-storage */
const from = Number(process.env["FROM"] ?? 1);
/**
 * The defaults give the seeds 1 to 40. With FROM=7 and SEEDS=1 day 7 is played alone, which is how
 * a failed day is looked into.
 */
const seeds = Array.from({ length: Number(process.env["SEEDS"] ?? 40) }, (_, index) => from + index);

const root = "users/alex";
/**
 * In capitals, to match the tags that the bucket gives its objects.
 */
const tagOf = (text: string) => createHash("md5").update(text).digest("hex").toUpperCase();

/** Somebody keeps their files in order in two windows, while others work there from elsewhere. */
class Day {
  readonly log: string[] = [];
  readonly service: StorageService;
  readonly world: StorageWorld;
  /** The contents of files that have arrived, by their tags, and of those that somebody has thrown away since. */
  readonly arrived = new Map<string, string>();
  readonly thrownAway = new Set<string>();
  /** Files that somebody has taken out of their folder, or may have. */
  readonly takenOut = new Set<string>();
  /** Folders that are being deleted, with what comes into them meanwhile. */
  readonly #deleting: string[] = [];
  /**
   * Numbers new names and contents alike and never goes back, so no two uploads have the same
   * content, and equal tags mean the same file.
   */
  #count = 0;

  constructor(seed: number, folder: string) {
    this.service = new StorageService(folder);
    this.world = new StorageWorld(this.service, seed);
    const { objects } = this.service.bucket;
    const set = objects.set.bind(objects);
    // Sees each write to the bucket. What is written below a folder while that folder is being
    // deleted may go with it, so its tag counts as thrown away from the start.
    objects.set = (key, object) => {
      const isLost = this.#deleting.some((path) => key.startsWith(root + path));
      if (isLost) this.thrownAway.add(object.etag);
      return set(key, object);
    };
  }

  async start(): Promise<void> {
    // Put there before the windows open. A path that ends in a slash is a folder without content;
    // /lake/1 and /lake/2 are the pair that the test looks for at the end.
    for (const path of ["/a.txt", "/b.txt", "/lake/", "/lake/1", "/lake/2", "/lake/deep/3", "/hill/1"]) {
      await this.#putFromElsewhere(path);
    }
    this.world.openWindow();
    this.world.openWindow();
    await this.world.pass(100);
  }

  /**
   * One of these 16 is picked at each step, so an action that stands here twice comes up in one of
   * eight steps. Deleting comes up in one of 16 and then goes on in three of ten cases, about 2%
   * of the steps, which leaves files to work with.
   */
  readonly #actions: readonly ((window: StorageWindow) => unknown)[] = [
    (window) => this.#rename(window),
    (window) => this.#rename(window),
    (window) => this.#move(window),
    (window) => this.#move(window),
    (window) => this.#upload(window),
    (window) => this.#upload(window),
    (window) => this.#enter(window),
    (window) => this.#enter(window),
    (window) => this.#chance(0.3) && this.#delete(window),
    ({ uploadManager }) => uploadManager.retry(),
    ({ uploadManager }) => {
      // Cancels one upload at most, the first that isn't done; with none it passes an empty list.
      const undone = [...uploadManager.uploads.values()].filter(({ state }) => state.kind !== "done");
      void uploadManager.cancel(undone.slice(0, 1).map(({ id }) => id));
    },
    () => this.#putFromElsewhere(`${this.#pick(["/", "/lake/", "/hill/"])}new ${++this.#count}`),
    () => (this.world.faults = this.#pick([{ ...calm, latencyMs: 2000 }, bad, bad, calm])),
    () => this.service.set({ endKeys: true }),
    () => this.service.set({ clockAhead: this.#pick([0, 3600, -8 * 3600]) }),
    (window) => {
      if (!this.#chance(0.5)) return;
      // The list of finished uploads goes with the window, so it is noted first. A new window
      // follows at once, which keeps their number at two.
      this.#noteUploads(window);
      this.world.killWindow(window);
      this.world.openWindow();
    },
  ];

  async play(): Promise<void> {
    // Action and window are drawn in this order even if the action needs no window. Another order
    // or number of draws would give each seed a different day.
    await this.#pick(this.#actions)(this.#pick(this.world.windows));
    // The cube makes most pauses short: 0.5 gives 375 ms and 0.9 gives 2187 ms. Renames, moves and
    // uploads aren't awaited, so the next action often meets them half done.
    await this.world.pass(Math.ceil(this.world.random() ** 3 * 3000));
  }

  /** All is well again, and everybody waits until nothing happens any more. */
  async rest(): Promise<void> {
    this.world.faults = calm;
    await this.world.pass(60_000);
    // Uploads that gave up during the faults get another try, and a minute to end, before the
    // finished ones are noted.
    for (const { uploadManager } of this.world.windows) uploadManager.retry();
    await this.world.pass(60_000);
    for (const window of this.world.windows) {
      this.#noteUploads(window);
      void window.store.refreshDirectory();
    }
    await this.world.pass(1000);
  }

  /** What lies in the storage, by its path. */
  get files(): ReadonlyMap<string, string> {
    // The user's root is cut off and its slash kept: "users/alex/lake/1" becomes "/lake/1", the
    // form that the keys of entries have.
    return new Map([...this.service.bucket.objects].map(([key, { etag }]) => [key.slice(root.length), etag]));
  }

  #noteUploads({ uploadManager }: StorageWindow): void {
    for (const { file, state } of uploadManager.uploads.values()) {
      if (state.kind === "done") this.arrived.set(tagOf(contentOf(file)), file.name);
    }
  }

  #rename({ store }: StorageWindow): void {
    const entry = this.#choose(store);
    if (!entry) return;
    const name = this.#pick(["one", "two", `name ${++this.#count}`]);
    this.log.push(`rename ${entry.key} to ${name}`);
    // A failure is written down and no more, as faults make it part of the day. What counts is the
    // state at the end.
    store.renameSelectedFile(name).then(
      () => this.log.push(`renamed ${entry.key} to ${name}`),
      (error: unknown) => this.log.push(`${entry.key} not renamed: ${String(error)}`),
    );
  }

  #move({ store }: StorageWindow): void {
    const entry = this.#choose(store);
    const folders = [...this.files.keys()].map(folderOf);
    const target = this.#pick(folders);
    // A folder can't go into itself, as "/lake/" into "/lake/deep/", and going where it already
    // lies would be no move.
    if (!entry || target.startsWith(entry.key) || target === folderOf(entry.key)) return;
    this.log.push(`move ${entry.key} to ${target}`);
    store.move(target).then(
      () => this.log.push(`moved ${entry.key} to ${target}`),
      (error: unknown) => this.log.push(`${entry.key} not moved: ${String(error)}`),
    );
  }

  #delete({ store }: StorageWindow): void {
    const entry = this.#choose(store);
    if (!entry) return;
    this.log.push(`delete ${entry.key}`);
    // Noted before the deletion starts, because the files may be gone soon after. If it fails, the
    // tags stay noted, and the last check accepts such files whether they are there or not.
    for (const [path, tag] of this.files) if (path.startsWith(entry.key)) this.thrownAway.add(tag);
    this.#deleting.push(entry.key);
    store
      .deleteSelectedFiles()
      .catch((error: unknown) => this.log.push(`${entry.key} not deleted: ${String(error)}`))
      .finally(() => this.#deleting.splice(this.#deleting.indexOf(entry.key), 1));
  }

  #upload({ store }: StorageWindow): void {
    const files = Array.from({ length: this.#pick([1, 3]) }, () => {
      const content = `upload ${++this.#count} `.padEnd(this.#pick([20, 130]), ".");
      // The content doubles as the type because a type can be read without waiting. `File` turns
      // its type into small letters and empties one that isn't printable ASCII, so contents have
      // to be plain text in small letters.
      return new File([content], this.#pick(["a.txt", "b.txt", content.trim()]), { type: content });
    });
    this.log.push(`upload ${files.map(contentOf).join()} to ${store.$.currentPath$.peek()}`);
    store.uploadFiles(files);
  }

  #enter({ store }: StorageWindow): void {
    const folders = store.$.files$.peek().filter((entry) => isFolder(entry) && !entry.movingTo);
    void store.enterDirectory(this.#pick(["/", ...folders.map(({ key }) => key)]));
  }

  #choose({ $, selectedFileMap }: StorageWindow["store"]) {
    // With nothing to choose from, `#pick` gives undefined despite its type, so callers have to
    // check. Entries on their way to another folder are left out.
    const entry = this.#pick($.files$.peek().filter(({ movingTo }) => !movingTo));
    if (entry) selectedFileMap.replace([[entry.key, entry]]);
    // Noted for each choice, even if nothing comes of it; that merely leaves the file out of the
    // check of the pair.
    this.takenOut.add(this.files.get(entry?.key ?? "") ?? "");
    return entry;
  }

  async #putFromElsewhere(path: string): Promise<void> {
    const content = path.endsWith("/") ? "" : `content of ${path}`;
    const { etag } = await this.service.bucket.put(root + path, "text/plain", Buffer.from(content));
    // Empty folders all have the same tag, that of no content, and so can't be told apart; they
    // aren't recorded.
    if (content) this.arrived.set(etag, path);
  }

  #chance(share: number): boolean {
    return this.world.random() < share;
  }

  #pick<T>(items: readonly T[]): T {
    return items[Math.floor(this.world.random() * items.length)]!;
  }
}

/**
 * Stands below the class that uses it, which works because the action reads it only when a day is
 * played.
 */
const bad = { latencyMs: 500, cut: 0.1, loseAnswer: 0.1, fail: 0.1 };

/** A file of this test says in its type what is in it. */
const contentOf = ({ type }: File) => type;

beforeEach(() => {
  // Only these are faked. Immediates and ticks stay real, so the work that Node does with files
  // goes on while the clock stands still.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  for (const method of ["warn", "error"] as const) vi.spyOn(console, method).mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test.each(seeds)("day %i: each file is whole at one place, and no part of an upload stays", async (seed) => {
  const day = new Day(seed, temporaryFolder());
  await day.start();
  for (let step = 0; step < 25; step++) await day.play();
  await day.rest();

  const story = () => `${day.log.join("\n")}\n${[...day.files].join("\n")}`;
  const tags = [...day.files].flatMap(([path, tag]) => (path.endsWith("/") ? [] : tag));
  // Contents are unique, so a tag that occurs twice is a file that lies in two places.
  expect(tags.length, story()).toBe(new Set(tags).size);
  const lost = [...day.arrived].filter(([tag]) => !tags.includes(tag) && !day.thrownAway.has(tag));
  expect(lost, story()).toEqual([]);
  const lake = ["1", "2"].map((name) => tagOf(`content of /lake/${name}`));
  // The pair from /lake must still share a folder, wherever that has been moved, unless one was
  // chosen by itself or thrown away. The check for lost files has to come first, as it makes sure
  // that `find` has a result here.
  const places = lake
    .filter((tag) => !day.takenOut.has(tag) && !day.thrownAway.has(tag))
    .map((tag) => folderOf([...day.files].find(([, each]) => each === tag)![0]));
  expect(new Set(places).size, story()).toBeLessThan(2);

  const { windows, machine } = day.world;
  for (const { store, uploadManager } of windows) {
    const folder = store.$.currentPath$.peek();
    // What a listing of the folder has to show: seen from "/", the file "/lake/deep/3" is cut to
    // "/lake/". Many files give the same folder, so doubles are taken out before comparing.
    const there = [...day.files.keys()]
      .filter((path) => path.startsWith(folder) && path !== folder)
      .map((path) => folder + path.slice(folder.length).replace(/\/.*/, "/"));
    // An entry that still claims to be moving gets its target added, and so matches nothing in the
    // storage.
    const shown = store.$.files$.peek().map(({ key, movingTo }) => key + (movingTo ?? ""));
    expect(shown.toSorted(), story()).toEqual([...new Set(there)].toSorted());
    void uploadManager.clearAll();
  }
  await day.world.pass(1000);
  // One that began while its answer was lost never got any.
  const parts = [...day.service.bucket.uploads.values()].flatMap((upload) => Object.values(upload.parts));
  expect(parts, story()).toEqual([]);
  expect([...machine.records], story()).toEqual([]);
  // Goes through a copy, as killing a window may change the list itself.
  for (const window of [...windows]) day.world.killWindow(window);
});
