import { derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { mapPreserving } from "#/base/preserving";
import { type HandleGroup, type InputHandleDef, isHandleGroup } from "../model/handle-definition";
import type { HandleInputFrom } from "../model/handle-link";

/** The lists of a manifest in which handles stand. What is set in a list that can't be edited is ignored. */
interface HandleLists {
  readonly defs$: Writable<readonly (InputHandleDef | HandleGroup)[] | undefined>;
  /** Of a node: its own values. Without it, the definitions hold the values. */
  readonly inputsFrom$?: Writable<readonly HandleInputFrom[] | undefined>;
}

/**
 * Shows the parts of handles as cells over these lists, each of which writes its own part alone. Made once for all
 * handles of the lists, so that a change is looked up once.
 */
export class HandleCells {
  readonly #lists: HandleLists;
  readonly #defs$: Readable<ReadonlyMap<string, InputHandleDef>>;
  readonly #links$: Readable<ReadonlyMap<string, HandleInputFrom>>;

  constructor(lists: HandleLists) {
    this.#lists = lists;
    this.#defs$ = derive(() => byName(lists.defs$.value?.filter(isHandleDef)));
    this.#links$ = derive(() => byName(lists.inputsFrom$?.value));
  }

  /** Those of one handle, as its row takes them. */
  of(name: string) {
    const serializeForCache$ = this.#ofLink(name, "serialize_for_cache");
    const overrides$ = this.#ofLink(name, "schema_overrides") ?? this.#ofDef(name, "schema_overrides");
    return {
      schema$: this.#ofDef(name, "json_schema"),
      kind$: this.#ofDef(name, "kind"),
      description$: this.#ofDef(name, "description"),
      executorName$: this.#ofDef(name, "executor_name"),
      nullable$: flagCell(this.#ofDef(name, "nullable")),
      value$: this.#ofLink(name, "value") ?? this.#ofDef(name, "value"),
      schemaOverrides$: overrides$ as Writable<readonly unknown[] | undefined>,
      ...(serializeForCache$ && { serializeForCache$: flagCell(serializeForCache$) }),
      isConnected$: derive(() => {
        const { from_node = [], from_flow = [] } = this.#links$.value.get(name) ?? {};
        return from_node.length + from_flow.length > 0;
      }),
    };
  }

  #ofDef<Key extends keyof InputHandleDef>(
    name: string,
    key: Key,
  ): Writable<InputHandleDef[Key] | undefined> {
    const { defs$ } = this.#lists;
    return deriveWritable(
      () => this.#defs$.value.get(name)?.[key],
      (part) => {
        // Whoever is still editing a handle that has gone doesn't bring it back.
        const isMeant = (def: object) => def === this.#defs$.peek().get(name);
        defs$.set(mapPreserving(defs$.peek(), (def) => (isMeant(def) ? { ...def, [key]: part } : def)));
      },
      equalData,
    );
  }

  #ofLink<Key extends "value" | "schema_overrides" | "serialize_for_cache">(
    name: string,
    key: Key,
  ): Writable<HandleInputFrom[Key] | undefined> | undefined {
    const { inputsFrom$ } = this.#lists;
    if (!inputsFrom$) return undefined;
    return deriveWritable(
      () => this.#links$.value.get(name)?.[key],
      (part) => {
        if (!this.#defs$.peek().has(name)) return;
        const links = inputsFrom$.peek() ?? [];
        const link = this.#links$.peek().get(name);
        const changed = { handle: name, ...link, [key]: part };
        inputsFrom$.set(link ? links.map((each) => (each === link ? changed : each)) : [...links, changed]);
      },
      equalData,
    );
  }
}

function isHandleDef(entry: InputHandleDef | HandleGroup): entry is InputHandleDef {
  return !isHandleGroup(entry);
}

/** Of two with the same name the first counts. */
function byName<T extends { readonly handle: string }>(entries: readonly T[] = []): ReadonlyMap<string, T> {
  return new Map(entries.map((entry) => [entry.handle, entry] as const).toReversed());
}

/** One that isn't set is false. */
function flagCell(part$: Writable<boolean | undefined>): Writable<boolean> {
  return deriveWritable(
    () => part$.value ?? false,
    (value) => part$.set(value),
  );
}
