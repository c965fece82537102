/*
 * Reorders a list of rows and headings, where a string is a heading and an object is a row. With
 * the pointer, `start` and `over` set the dragged entry and the target, from which the mark is
 * derived, and `drop` or `dropAsGroup` acts on them and then clears both. Keys go through `step`,
 * which needs no drag under way. Both ways share one move, which asks for the new index and
 * unfolds the group in which a row lands.
 */
import { batch, cell, derive, type Readable } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import type { AnyHandleList, GroupedHandleList, HandleIndexRef } from "../model/handle-list";
import { dragDistance, dropIndex } from "./row-drag";

interface NamedRow {
  readonly name: string;
}

type List<Row extends NamedRow> = Pick<AnyHandleList, "moveHandle" | "onDragStart"> &
  Partial<Pick<GroupedHandleList<Row>, "addGroup" | "toggleGroup" | "canEditGroups">> & {
    readonly $: {
      readonly handles: Readable<readonly (Row | string)[]>;
      readonly groupCollapsed?: Readable<ReadonlySet<string>>;
    };
  };

/** Where a line tells the place at which the dragged entry would come to stand. */
export interface DropMark<Entry> {
  readonly entry: Entry;
  readonly side: "before" | "after";
}

/** Moves the rows and headings of one list, with the pointer or by keys. */
export class EntryDrag<Row extends NamedRow> {
  readonly dragged$ = cell<Row | string | undefined>(undefined);
  readonly mark$: Readable<DropMark<Row | string> | undefined>;

  readonly #target$ = cell<Row | string | undefined>(undefined);
  readonly #list: List<Row>;
  readonly #isAdditional: (row: Row) => boolean;

  /** Additional rows come last, among themselves. */
  constructor(list: List<Row>, isAdditional: (row: Row) => boolean) {
    this.#list = list;
    this.#isAdditional = isAdditional;
    this.mark$ = derive(() => {
      const [dragged, entry] = [this.dragged$.value, this.#target$.value];
      // The sign tells the side: -2 marks the line before the target, 2 the one after it. At 0
      // nothing is marked, so the target is certain to be set below.
      const distance = dragged && entry ? dragDistance(this.#drag(dragged, entry)) : 0;
      return distance === 0 ? undefined : { entry: entry!, side: distance < 0 ? "before" : "after" };
    }, shallowEqual);
  }

  start(entry: Row | string): void {
    if (typeof entry === "object") this.#list.onDragStart(entry.name);
    this.dragged$.set(entry);
  }

  over(entry: Row | string | undefined): void {
    this.#target$.set(entry);
  }

  drop(): void {
    const [dragged, target] = [this.dragged$.peek(), this.#target$.peek()];
    if (dragged && target) this.#move(dragged, target);
    this.end();
  }

  /** Puts the dragged row below a heading of its own. */
  dropAsGroup(): void {
    const dragged = this.dragged$.peek();
    if (typeof dragged === "object") this.#list.addGroup?.(dragged.name);
    this.end();
  }

  end(): void {
    // Cleared together, so that nobody sees a target without a dragged entry.
    batch(() => {
      this.dragged$.set(undefined);
      this.#target$.set(undefined);
    });
  }

  /** Moves an entry by one place, and a row at the end below a heading of its own. */
  step(entry: Row | string, direction: -1 | 1): void {
    const entries = this.#list.$.handles.peek();
    const index = entries.indexOf(entry);
    const target = entries[index + direction];
    // Goes on where there is no neighbour on that side, or where the move to it is refused.
    if (target !== undefined && this.#move(entry, target)) return;
    // A row right below a heading gets no further one. In ["A", x, y], stepping y down gives it a
    // heading of its own; in ["A", x], stepping x down does nothing.
    const isAlone = typeof entries[index - 1] === "string";
    if (direction < 0 || typeof entry === "string" || this.#isAdditional(entry) || isAlone) return;
    if (this.#list.canEditGroups) this.#list.addGroup?.(entry.name);
  }

  #move(entry: Row | string, target: Row | string): boolean {
    const index = dropIndex(this.#drag(entry, target));
    if (index === undefined) return false;
    this.#list.moveHandle(refOf(entry), index);
    // Comes after the move, since it looks for the heading above the row's new place.
    if (typeof entry === "object") this.#unfoldAround(entry.name);
    return true;
  }

  /** Whoever moves a row wants to see where it has gone. */
  #unfoldAround(name: string): void {
    const { handles, groupCollapsed } = this.#list.$;
    const entries = handles.peek();
    const index = entries.findIndex((entry) => typeof entry === "object" && entry.name === name);
    const group = entries.slice(0, index).findLast((entry) => typeof entry === "string");
    // Toggling would fold a group that is open, hence the check.
    if (typeof group === "string" && groupCollapsed?.peek().has(group)) this.#list.toggleGroup?.(group);
  }

  #drag(dragged: Row | string, target: Row | string) {
    const isAdditional = (entry: Row | string) => typeof entry === "object" && this.#isAdditional(entry);
    // Peeking keeps the mark from following the list: it is worked out anew when the dragged entry
    // or the target changes.
    return { entries: this.#list.$.handles.peek(), dragged, target, isAdditional };
  }
}

function refOf(entry: NamedRow | string): HandleIndexRef {
  return typeof entry === "string" ? { group: entry } : { handle: entry.name };
}
