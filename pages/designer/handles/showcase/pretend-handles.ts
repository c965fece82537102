/*
 * Holds a node's handles and groups in memory and offers the operations of a grouped handle list.
 * Definitions stand in two flat lists, the block's own and the extra ones, where a group is an
 * entry among the handles. Operations find the right list and set a new array; rows and names are
 * derived from that. Row stores are kept by name, so they outlast changes of the lists, and live
 * until dispose.
 */
import { createEvent } from "#/base/callable-event";
import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData, sameItems } from "#/base/equality";
import { nextFreeName } from "#/base/free-name";
import type { Disposable } from "#/base/lifetime";
import { HandleCells } from "#/pages/designer/handles/model/handle-cells";
import { HandleRowStore } from "#/pages/designer/handles/model/handle-row-store";
import type { HandleSource, HandleSurroundings } from "#/pages/designer/handles/model/handle-source";
import { schemaOfNewHandle } from "#/pages/flow/model/handle-defs";
import { type HandleGroup, type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { HandleInputFrom } from "#/pages/flow/model/handle-link";
import type {
  GroupedHandleList,
  HandleIndexId,
  HandleIndexRef,
  HandleRole,
} from "#/pages/flow/model/handle-list";
import { pretendSurroundings } from "./pretend-handle";

type Entry = InputHandleDef | HandleGroup;

interface PretendedList {
  readonly role: HandleRole;
  readonly entries: readonly Entry[];
  /** Extra handles of the node; without them, none can be added. */
  readonly additional?: readonly InputHandleDef[];
  /** What the block lets the extra ones be. */
  readonly restriction?: unknown;
  /** Their values and connections. Without them, the definitions hold the values. */
  readonly links?: readonly HandleInputFrom[];
  /** What all rows have in common. */
  readonly row?: Partial<HandleSource>;
  readonly surroundings?: Partial<HandleSurroundings>;
}

/** A node's handles that live in a page alone. */
export class PretendHandles implements GroupedHandleList<HandleRowStore>, Disposable {
  readonly role: HandleRole;
  /**
   * Groups belong to the definition of the block, so a user can't edit them.
   */
  readonly canEditGroups: boolean;
  readonly $: GroupedHandleList<HandleRowStore>["$"];
  readonly onDidHandleIndexChange = createEvent<readonly HandleIndexId[]>();

  readonly #options: PretendedList;
  readonly #entries$: Writable<readonly Entry[] | undefined>;
  readonly #additional$: Writable<readonly Entry[] | undefined>;
  /**
   * Undefined when no links were given; the handle cells then take values from the definitions.
   */
  readonly #links$: Writable<readonly HandleInputFrom[] | undefined> | undefined;
  readonly #folded$ = cell<ReadonlySet<string>>(new Set());
  /**
   * The name of the handle whose settings are open, if any.
   */
  readonly #open$ = cell<string | undefined>(undefined);
  /**
   * Rows by handle name. A row whose handle was deleted or renamed stays here until dispose.
   */
  readonly #rows = new Map<string, HandleRowStore>();

  /**
   * The list cells must be assigned before $, because #listRows hands them to the handle cells at
   * once.
   */
  constructor(options: PretendedList) {
    this.role = options.role;
    this.canEditGroups = options.role === "author";
    this.#options = options;
    this.#entries$ = cell<readonly Entry[] | undefined>(options.entries, equalData);
    this.#additional$ = cell<readonly Entry[] | undefined>(options.additional, equalData);
    this.#links$ = options.links && cell<readonly HandleInputFrom[] | undefined>(options.links, equalData);
    this.$ = {
      handles: this.#listRows(),
      allHandleNames: derive(() =>
        this.#all().flatMap((entry) => (isHandleGroup(entry) ? [] : entry.handle)),
      ),
      takesAdditional: derive(() => this.#additional$.value !== undefined),
      allGroupNames: derive(() => this.#all().flatMap((entry) => (isHandleGroup(entry) ? entry.group : []))),
      groupCollapsed: this.#folded$,
    };
  }

  dispose(): void {
    for (const row of this.#rows.values()) row.dispose();
  }

  /**
   * A user adds to the extra handles by default, an author to the block's own. The new one goes
   * before the first group so that it lands in none: with a, Group, b it takes index 1. Without
   * groups it goes to the end. The free name is sought across both lists.
   */
  addNewHandle(additional = this.role === "user"): void {
    const list$ = additional ? this.#additional$ : this.#entries$;
    const entries = list$.peek() ?? [];
    const firstGroup = entries.findIndex(isHandleGroup);
    const handle = nextFreeName("input", this.$.allHandleNames.peek());
    const def = { handle, json_schema: schemaOfNewHandle(entries) };
    list$.set(entries.toSpliced(firstGroup < 0 ? entries.length : firstGroup, 0, def));
  }

  renameHandle(name: string, newName: string): boolean {
    this.#change({ handle: name }, (entry) => [{ ...entry, handle: newName }]);
    // Open settings are remembered by name, so without this the panel would close on renaming.
    if (this.#open$.peek() === name) this.#open$.set(newName);
    return true;
  }

  deleteHandle(name: string): void {
    this.#change({ handle: name }, () => []);
  }

  /**
   * The index counts after the entry has been taken out: moving a to 1 in a, b, c leaves b, c and
   * gives b, a, c. The reference has to name an existing entry.
   */
  moveHandle(ref: HandleIndexRef, index: number): void {
    const list$ = this.#listOf(ref);
    const entries = list$.peek()!;
    const entry = entries.find((each) => isMeant(each, ref))!;
    list$.set(entries.filter((each) => each !== entry).toSpliced(index, 0, entry));
  }

  /**
   * The handle moves to the end first, so the new group takes no other handle along: for a in a,
   * b, c the list becomes b, c, a and then b, c, Group, a. The index 3 lies beyond the two
   * remaining entries, which toSpliced treats as the end.
   */
  addGroup(handle: string): void {
    const group = nextFreeName("Group", this.$.allGroupNames.peek());
    this.moveHandle(handle, this.#entries$.peek()!.length);
    this.#change({ handle }, (entry) => [{ group }, entry]);
  }

  /**
   * Removes the group's entry alone; the handles behind it stay in the list.
   */
  deleteGroup(group: string): void {
    this.#change({ group }, () => []);
  }

  renameGroup(group: string, newName: string): void {
    this.#change({ group }, () => [{ group: newName }]);
  }

  toggleGroup(group: string): void {
    // A new set, since the one in the cell is shared with readers. The delete tells whether the
    // group was folded; if not, it gets added.
    const folded = new Set(this.#folded$.peek());
    if (!folded.delete(group)) folded.add(group);
    this.#folded$.set(folded);
  }

  /**
   * Reads with value rather than peek, so what is derived from it follows both lists.
   */
  #all(): readonly Entry[] {
    return [...(this.#entries$.value ?? []), ...(this.#additional$.value ?? [])];
  }

  /**
   * Falls back to the block's own list, even when neither list has the entry.
   */
  #listOf(ref: HandleIndexRef): Writable<readonly Entry[] | undefined> {
    const isExtra = this.#additional$.peek()?.some((entry) => isMeant(entry, ref));
    return isExtra ? this.#additional$ : this.#entries$;
  }

  /**
   * What edit returns takes the entry's place: nothing deletes it, one entry replaces it, and two
   * put a group before it. A list that is undefined stays so.
   */
  #change(ref: HandleIndexRef, edit: (entry: Entry) => readonly Entry[]): void {
    const list$ = this.#listOf(ref);
    list$.set(list$.peek()?.flatMap((entry) => (isMeant(entry, ref) ? edit(entry) : entry)));
  }

  /**
   * Groups appear as their names, handles as row stores, the extra ones last. As #row returns the
   * same store for a name, sameItems finds the array unchanged when just a value or schema was
   * edited, and the list needn't be drawn again.
   */
  #listRows(): Readable<readonly (HandleRowStore | string)[]> {
    const rowsOf = (list$: Writable<readonly Entry[] | undefined>, isAdditional: boolean) => {
      const cells = new HandleCells({ defs$: list$, ...(this.#links$ && { inputsFrom$: this.#links$ }) });
      return derive(
        () =>
          (list$.value ?? []).map((entry) =>
            isHandleGroup(entry) ? entry.group : this.#row(entry.handle, cells, isAdditional),
          ),
        sameItems,
      );
    };
    const [rows$, additional$] = [rowsOf(this.#entries$, false), rowsOf(this.#additional$, true)];
    return derive(() => [...rows$.value, ...additional$.value], sameItems);
  }

  /**
   * The first call for a name settles its role and its cells; later ones get the same store. A
   * user counts as the author of extra handles and may therefore edit their definition. The shared
   * row options are spread last and win over the rest.
   */
  #row(name: string, cells: HandleCells, isAdditional: boolean): HandleRowStore {
    const former = this.#rows.get(name);
    if (former) return former;
    const { restriction = true, row, surroundings } = this.#options;
    const store = new HandleRowStore(
      {
        name,
        role: isAdditional && this.role === "user" ? "author" : this.role,
        kindRule: "input",
        isSettingsOpen$: this.#settingsCell(name),
        ...cells.of(name),
        ...(isAdditional && { restriction$: cell(restriction) }),
        ...row,
      },
      { ...pretendSurroundings, ...surroundings },
    );
    this.#rows.set(name, store);
    return store;
  }

  /** One panel at a time. */
  #settingsCell(name: string): Writable<boolean> {
    // With a open, setting b to true stores "b", and the cell of a then reads false.
    return deriveWritable(
      () => this.#open$.value === name,
      (isOpen) => this.#open$.set(isOpen ? name : undefined),
    );
  }
}

/**
 * A plain string means a handle, so "x" doesn't match a group named x.
 */
function isMeant(entry: Entry, ref: HandleIndexRef): boolean {
  const wanted = typeof ref === "string" ? { handle: ref } : ref;
  return isHandleGroup(entry)
    ? "group" in wanted && wanted.group === entry.group
    : "handle" in wanted && wanted.handle === entry.handle;
}
