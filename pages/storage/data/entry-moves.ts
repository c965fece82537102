import { derive, type Readable } from "#/base/cell";
import { EventEmitter } from "#/base/event-emitter";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { ReactiveMap } from "#/base/reactive-map";
import { fieldsOf, listReader, needed, recordReader, textOf } from "#/base/read-fields";
import { generateUuid } from "#/base/uuid";
import { isThere } from "./change-entries";
import { EntryNameError } from "./entry-name";
import { EntryTransfer, type Step } from "./entry-transfer";
import { nameOf } from "./file-entry";
import { inBatches } from "./in-batches";
import type { Machine } from "./machine";
import type { ObjectStorage } from "./object-storage";
import { persevere } from "./persevere";

const readSteps = listReader(recordReader({ from: needed(textOf), to: needed(textOf) }));
const stepsOf = (record: unknown) => readSteps(fieldsOf(record).steps) ?? [];

const stepsAtOnce = 20;

/**
 * Gives a user's files and folders other paths. The storage can only copy and delete, so each move is noted on this machine
 * until it is whole, and goes on by itself: after a lost connection, in the next start, and in the place of a window that has
 * ended.
 */
export class EntryMoves implements Disposable {
  /** What is on its way, by the paths that it leaves, with those that it gets. */
  readonly moving$: Readable<ReadonlyMap<string, string>>;
  /** "followed": what another page has begun has ended. */
  readonly events = new EventEmitter<{ followed: readonly Step[] }>();

  readonly #moves = new ReactiveMap<string, readonly Step[]>();
  /** What ends with each of them, by its id. */
  readonly #runs = new Map<string, Promise<unknown>>();
  readonly #storage: ObjectStorage;
  readonly #machine: Machine;
  readonly #prefix: string;
  readonly #ending = new AbortController();
  readonly #bag = new DisposableBag();

  constructor(storage: ObjectStorage, userId: string, machine: Machine) {
    this.#storage = storage;
    this.#machine = machine;
    this.#prefix = `zavik-storage-moves:${userId}:`;
    this.#bag.add(this.events);
    this.#bag.add(this.#moves);
    this.#bag.add(() => this.#ending.abort());
    this.moving$ = derive(
      () => new Map([...this.#moves.values()].flat().map(({ from, to }) => [from, to] as const)),
    );
    void this.look();
  }

  /** Answers where each of them is then. Fails where something is there already, and leaves in its place what can't go. */
  bring(steps: readonly Step[]): Promise<readonly string[]> {
    const id = generateUuid();
    const run = this.#run(id, async () => {
      await this.#note(id, steps);
      return this.#carryOut(id, steps, false);
    });
    return run.finally(() => this.#moves.delete(id));
  }

  /** Takes up what other pages have begun: they do it themselves as long as they live. */
  async look(): Promise<void> {
    const records = await this.#machine.kept.read(this.#prefix);
    for (const [key, record] of records) void this.#follow(key.slice(this.#prefix.length), stepsOf(record));
  }

  /** Ends when nothing is on its way any more at these places: whoever deletes them would lose a part of it. */
  async settle(paths: readonly string[]): Promise<void> {
    while (await this.#awaitOthers(paths.map((path) => ({ from: path, to: path }))));
  }

  dispose(): void {
    this.#bag.dispose();
  }

  async #note(id: string, steps: readonly Step[]): Promise<void> {
    do {
      await inBatches(steps, stepsAtOnce, async ({ to }) => {
        if (await isThere(this.#storage, to)) throw new EntryNameError("taken", nameOf(to));
      });
    } while (await this.#awaitOthers(steps, [[this.#prefix + id, { steps }]]));
    this.#moves.set(id, steps);
  }

  /** Notes something, unless others are on their way there. Answers whether there were any, once these have ended. */
  async #awaitOthers(
    steps: readonly Step[],
    entering: readonly (readonly [string, unknown])[] = [],
  ): Promise<boolean> {
    let others: (readonly [id: string, steps: readonly Step[]])[] = [];
    await this.#machine.kept.update(this.#prefix, (records) => {
      others = [...records]
        .map(([key, record]) => [key.slice(this.#prefix.length), stepsOf(record)] as const)
        .filter(([, other]) => overlap(steps, other));
      return others.length > 0 ? {} : { entering };
    });
    await Promise.all(others.map((other) => this.#follow(...other)));
    return others.length > 0;
  }

  /** Ends when that move has, if need be in the place of the page that began it. */
  async #follow(id: string, steps: readonly Step[]): Promise<void> {
    const running = this.#runs.get(id);
    if (running) return void (await running.catch(noop));
    this.#moves.set(id, steps);
    try {
      await this.#run(id, async () => {
        const key = this.#prefix + id;
        if ((await this.#machine.kept.read(key)).has(key)) await this.#carryOut(id, steps, true);
      });
    } catch (error) {
      if (!this.#ending.signal.aborted) console.warn("[storage] a move of an earlier page has failed", error);
    }
    this.events.emit("followed", steps);
    this.#moves.delete(id);
  }

  /** Only one window at a time works on a move. */
  async #run<T>(id: string, work: () => Promise<T>): Promise<T> {
    const runAlone = async () => {
      const release = await this.#machine.awaitName(this.#prefix + id, this.#ending.signal);
      return work().finally(release);
    };
    const run = runAlone();
    this.#runs.set(id, run);
    try {
      return await run;
    } finally {
      this.#runs.delete(id);
    }
  }

  async #carryOut(id: string, steps: readonly Step[], hasBegun: boolean): Promise<readonly string[]> {
    const failures: unknown[] = [];
    const places = await inBatches(steps, stepsAtOnce, (step) =>
      this.#transfer(step, hasBegun).catch((error: unknown) => {
        failures.push(error);
        return step.from;
      }),
    );
    // Whoever comes next goes on with it.
    this.#ending.signal.throwIfAborted();
    await this.#machine.kept.change({ leaving: [this.#prefix + id] });
    if (failures.length > 0) throw failures[0];
    return places;
  }

  async #transfer(step: Step, hasBegun: boolean): Promise<string> {
    const { signal } = this.#ending;
    const transfer = new EntryTransfer(this.#storage, this.#machine, step, { signal, hasBegun });
    try {
      return await persevere(() => transfer.run(), this.#machine, signal);
    } catch (error) {
      await persevere(() => transfer.undo(), this.#machine, signal);
      throw error;
    }
  }
}

/** One of the paths is that of another, or leads to it. */
function overlap(steps: readonly Step[], others: readonly Step[]): boolean {
  const pathsOf = (moved: readonly Step[]) => new Set(moved.flatMap(({ from, to }) => [from, to]));
  const [ours, theirs] = [pathsOf(steps), pathsOf(others)];
  return leadTo(ours, theirs) || leadTo(theirs, ours);
}

/** There may be thousands of either, so each path is looked for by itself and by the folders in which it lies. */
function leadTo(paths: ReadonlySet<string>, others: ReadonlySet<string>): boolean {
  const folders = (path: string) => Array.from(path.matchAll(/\//g), ({ index }) => path.slice(0, index + 1));
  return [...others].some((other) => paths.has(other) || folders(other).some((folder) => paths.has(folder)));
}
