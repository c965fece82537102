/*
 * Presents a list as one child store per item and carries edits of those items back into the list.
 * It keeps no data of its own: the item schema and each item's value are cells derived from the
 * store's cells, and writing to them rewrites the whole schema or list. Adding and removing change
 * the paths and the value in one batch, so that what is addressed by path moves along with its
 * item.
 */
import { batch, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { deriveChildren } from "#/base/derive-children";
import { equalData } from "#/base/equality";
import { listOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
import { factsOf, type WidgetKind, widgetKindOf } from "../model/widget-kind";
import { changePaths } from "./handle-context";
import { insertItemPaths, removeItemPaths } from "./path-change";
import type { ValueWidgetStore } from "./value-widget-store";

/** The items of a position that holds a list. */
export class ArrayValue {
  readonly kind = "array";
  readonly itemsSchema$: Writable<JsonSchema | undefined>;
  readonly itemsWidgetType$: Readable<WidgetKind>;
  /** None where handles hold no values. */
  readonly items$: Readable<readonly ValueWidgetStore[]>;

  readonly #store: ValueWidgetStore;

  constructor(store: ValueWidgetStore) {
    const { schema$, value$, path } = store;
    this.#store = store;
    // A write replaces `items` alone; the other keywords of the list's schema stay.
    this.itemsSchema$ = deriveWritable(
      () => schema$.value?.items as JsonSchema | undefined,
      (items) => schema$.set({ ...schema$.peek(), items }),
      equalData,
    );
    this.itemsWidgetType$ = derive(() => widgetKindOf(this.itemsSchema$.value));
    // The children depend on the length alone. What an item holds is read through its own cell.
    const count$ = derive(() => listOf(value$?.value).length);
    this.items$ = deriveChildren(
      () => Array(count$.value).keys(),
      (index) => store.at([...path, index], this.itemsSchema$, this.#itemCell(index)),
    );
  }

  children(): readonly ValueWidgetStore[] {
    return this.items$.value;
  }

  /** Adds an item after another one, or as the first, with what the node has chosen for the one before it. */
  addItem(after = -1): void {
    const { value$, context, path } = this.#store;
    // After item 1 the new one stands at 2, and what stood there moves to 3; the default of -1
    // gives 0.
    const index = after + 1;
    const former = this.items$.peek()[after];
    const schema = former?.overrideSchema$.peek()?.schema ?? {};
    const declared = this.itemsWidgetType$.peek();
    const kind = declared === "any" ? widgetKindOf(schema) : declared;
    // Where there is a choice, people make it themselves.
    const items = kind === "select" ? {} : (this.itemsSchema$.peek() ?? {});
    // A list has no places without a value.
    const value = factsOf(kind).initial?.(items) ?? null;
    batch(() => {
      const keepsView = insertItemPaths(path, index);
      changePaths(context, insertItemPaths(path, index, true), keepsView);
      value$?.set(listOf(value$.peek()).toSpliced(index, 0, value));
    });
  }

  removeItem(index: number): void {
    const { value$, context, path } = this.#store;
    batch(() => {
      changePaths(context, removeItemPaths(path, index));
      value$?.set(listOf(value$.peek()).toSpliced(index, 1));
    });
  }

  #itemCell(index: number): Writable<unknown> {
    const value$ = this.#store.value$!;
    // Writing undefined stores null, so the list keeps its length: clearing the second of [1, 2,
    // 3] gives [1, null, 3].
    return deriveWritable(
      () => listOf(value$.value)[index],
      (value) =>
        value$.set(listOf(value$.peek()).map((item, place) => (place === index ? (value ?? null) : item))),
      equalData,
    );
  }
}
