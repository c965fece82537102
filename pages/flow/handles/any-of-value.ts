import { batch, derive, deriveWritable, type Readable } from "#/base/cell";
import { equalData } from "#/base/equality";
import type { JsonSchema } from "../model/handle-definition";
import { uiOptionsOf, withUiOption } from "../model/ui-options";
import { typeOptionsOf, withTypeOption } from "./type-options";
import type { ValueWidgetStore } from "./value-widget-store";

/** A position whose value may be of one of several types. */
export class AnyOfValue {
  readonly kind = "anyOf";
  /** Unset until somebody has chosen; then the first type counts. */
  readonly selected$: Readable<number | undefined>;
  /** The same position as the chosen type sees it; nothing where there is no such type. */
  readonly option$: Readable<ValueWidgetStore | undefined>;

  readonly #store: ValueWidgetStore;
  /** What the position has held as each type, so that a wrong choice costs nothing. */
  readonly #values = new Map<number, unknown>();

  constructor(store: ValueWidgetStore) {
    this.#store = store;
    this.selected$ = derive(() => uiOptionsOf(store.overrideSchema$.value).selected);
    const index$ = derive(() => this.selected$.value ?? 0);
    const hasOption$ = derive(() => typeOptionsOf(store.schema$.value)[index$.value] !== undefined);
    this.option$ = derive(() => (hasOption$.value ? this.#option(index$.value) : undefined));
  }

  children(): readonly ValueWidgetStore[] {
    return this.option$.value ? [this.option$.value] : [];
  }

  select(index: number): void {
    const { overrideSchema$, value$ } = this.#store;
    const former = this.selected$.peek() ?? 0;
    if (index === former) return;
    this.#values.set(former, value$?.peek());
    const override = withUiOption(overrideSchema$.peek(), "selected", index);
    batch(() => {
      overrideSchema$.set(index > 0 ? override : undefined);
      value$?.set(this.#values.get(index));
    });
  }

  #option(index: number): ValueWidgetStore {
    const { schema$, path } = this.#store;
    const optionSchema$ = deriveWritable<JsonSchema | undefined>(
      () => typeOptionsOf(schema$.value)[index],
      (option) => schema$.set(withTypeOption(schema$.peek(), index, option ?? {})),
      equalData,
    );
    return this.#store.at(path, optionSchema$);
  }
}
