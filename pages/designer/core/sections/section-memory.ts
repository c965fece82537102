/*
 * Holds fold and height state in records keyed by handle or group name. They are seeded from a
 * stored value of unknown shape, and uiState$ derives the form to store from them again. Rows
 * write through the cells that come from the method of, so live state and stored state can't drift
 * apart. Records are replaced, never mutated.
 */
import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { fieldsOf } from "#/base/read-fields";
import type { PathRecord } from "#/pages/flow/handles/path-change";
import type { FoldedGroups } from "./handle-entries";

type ByHandle<T> = Readonly<Record<string, PathRecord<T>>>;

/** What a section remembers of its rows: which parts of values are folded, how tall texts are, and which groups are folded. */
export class SectionMemory {
  readonly groups$: Writable<FoldedGroups>;
  readonly uiState$: Readable<Readonly<Record<string, unknown>> | undefined>;

  readonly #collapsed$: Writable<ByHandle<boolean>>;
  readonly #height$: Writable<ByHandle<number>>;

  /** Two sections that show the same groups share which of them are folded. */
  constructor(stored: unknown, groups$?: Writable<FoldedGroups>) {
    const { collapsed, height, groupCollapsed } = fieldsOf(stored);
    // Keeps only true, because from here on a group counts as folded by having a key at all.
    const areFolded = Object.entries(fieldsOf(groupCollapsed)).filter(([, isFolded]) => isFolded === true);
    this.#collapsed$ = cell(byHandle<boolean>(collapsed, "boolean"), equalData);
    this.#height$ = cell(byHandle<number>(height, "number"), equalData);
    // A shared cell wins, and the stored groupCollapsed is then ignored.
    this.groups$ = groups$ ?? cell(Object.fromEntries(areFolded) as FoldedGroups, equalData);
    this.uiState$ = derive(() => {
      const parts = {
        collapsed: this.#collapsed$.value,
        height: this.#height$.value,
        groupCollapsed: this.groups$.value,
      };
      // Empty parts are left out, so a section with nothing folded or resized gives undefined.
      const filled = Object.entries(parts).filter(([, part]) => Object.keys(part).length > 0);
      return filled.length > 0 ? Object.fromEntries(filled) : undefined;
    }, equalData);
  }

  /** Of one handle, as its row takes it. */
  of(name: string) {
    return { collapsed$: entryCell(this.#collapsed$, name), height$: entryCell(this.#height$, name) };
  }

  renameHandle(name: string, newName: string): void {
    this.#collapsed$.set(withNewName(this.#collapsed$.peek(), name, newName));
    this.#height$.set(withNewName(this.#height$.peek(), name, newName));
  }

  renameGroup(group: string, newName: string): void {
    this.groups$.set(withNewName(this.groups$.peek(), group, newName));
  }

  /** Answers whether the group is folded now. */
  toggleGroup(group: string): boolean {
    const folded = this.groups$.peek();
    // No key yet means the group was open and gets folded now; otherwise its key is removed.
    const isFolded = !Object.hasOwn(folded, group);
    this.groups$.set(isFolded ? { ...folded, [group]: true } : without(folded, group));
    return isFolded;
  }

  forgetGroup(group: string): void {
    this.groups$.set(without(this.groups$.peek(), group));
  }
}

function byHandle<T>(stored: unknown, type: "boolean" | "number"): ByHandle<T> {
  // One value of the wrong type discards all paths of that handle, but not those of others: read
  // as booleans, { a: { x: true }, b: { y: 1 } } keeps only a.
  const isFitting = (paths: unknown) =>
    isRecord(paths) && Object.values(paths).every((value) => typeof value === type);
  return Object.fromEntries(
    Object.entries(fieldsOf(stored)).filter(([, paths]) => isFitting(paths)),
  ) as ByHandle<T>;
}

function entryCell<T>(record$: Writable<ByHandle<T>>, name: string): Writable<PathRecord<T>> {
  // The own-key check keeps a handle named like an inherited member, such as "constructor", from
  // reading that member.
  return deriveWritable(
    () => (Object.hasOwn(record$.value, name) ? record$.value[name]! : {}),
    (paths) => {
      const rest = without(record$.peek(), name);
      // A handle with no paths left loses its key, so uiState$ can become undefined again.
      record$.set(Object.keys(paths).length > 0 ? { ...rest, [name]: paths } : rest);
    },
    equalData,
  );
}

function without<T>(record: Readonly<Record<string, T>>, name: string): Readonly<Record<string, T>> {
  return Object.fromEntries(Object.entries(record).filter(([own]) => own !== name));
}

function withNewName<T>(
  record: Readonly<Record<string, T>>,
  name: string,
  newName: string,
): Readonly<Record<string, T>> {
  // Returns the same record if the name has no entry. An entry already under newName is
  // overwritten.
  return Object.hasOwn(record, name) ? { ...without(record, name), [newName]: record[name]! } : record;
}
