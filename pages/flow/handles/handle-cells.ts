import { derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { firstByKey } from "#/base/first-by-key";
import { mapPreserving } from "#/base/preserving";
import { type HandleGroup, type InputHandleDef, isHandleGroup } from "../model/handle-definition";
import type { HandleInputFrom } from "../model/handle-link";

/** The lists of a manifest in which handles stand. What is set in a list that can't be edited is ignored. */
interface HandleLists {
  readonly defs$: Writable<readonly (InputHandleDef | HandleGroup)[] | undefined>;
  /** Of a node: its own values. Without it, the definitions hold the values. */
  readonly inputsFrom$?: Writable<readonly HandleInputFrom[] | undefined>;
}

type LinkPart = "value" | "schema_overrides" | "serialize_for_cache";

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

  /** What the lists say of a handle now. Reads cells. */
  read(name: string): Omit<InputHandleDef, "handle"> {
    const def = this.#defs$.value.get(name);
    return this.#lists.inputsFrom$ ? { ...def, value: this.#links$.value.get(name)?.value } : { ...def };
  }

  /** Those of one handle, as its row takes them. */
  of(name: string) {
    // The parts look here, so that those of other handles needn't look when one changes.
    const def$ = derive(() => this.#defs$.value.get(name));
    const link$ = derive(() => this.#links$.value.get(name));
    const ofDef = <Key extends keyof InputHandleDef>(key: Key) => this.#ofDef(def$, key);
    const ofLink = <Key extends LinkPart>(key: Key) => this.#ofLink(name, link$, key);
    const serializeForCache$ = ofLink("serialize_for_cache");
    const overrides$ = ofLink("schema_overrides") ?? ofDef("schema_overrides");
    return {
      schema$: ofDef("json_schema"),
      kind$: ofDef("kind"),
      description$: ofDef("description"),
      executorName$: ofDef("executor_name"),
      nullable$: flagCell(ofDef("nullable")),
      value$: ofLink("value") ?? ofDef("value"),
      schemaOverrides$: overrides$ as Writable<readonly unknown[] | undefined>,
      ...(serializeForCache$ && { serializeForCache$: flagCell(serializeForCache$) }),
      isConnected$: derive(() => {
        const { from_node = [], from_flow = [] } = link$.value ?? {};
        return from_node.length + from_flow.length > 0;
      }),
    };
  }

  /** What the definition of a handle proposes to those who haven't set its value. */
  defaultValue$(name: string): Readable<unknown> {
    return derive(() => this.#defs$.value.get(name)?.value, equalData);
  }

  #ofDef<Key extends keyof InputHandleDef>(
    def$: Readable<InputHandleDef | undefined>,
    key: Key,
  ): Writable<InputHandleDef[Key] | undefined> {
    const { defs$ } = this.#lists;
    return deriveWritable(
      () => def$.value?.[key],
      (part) => {
        // Whoever is still editing a handle that has gone doesn't bring it back.
        const isMeant = (def: object) => def === def$.peek();
        defs$.set(mapPreserving(defs$.peek(), (def) => (isMeant(def) ? { ...def, [key]: part } : def)));
      },
      equalData,
    );
  }

  #ofLink<Key extends LinkPart>(
    name: string,
    link$: Readable<HandleInputFrom | undefined>,
    key: Key,
  ): Writable<HandleInputFrom[Key] | undefined> | undefined {
    const { inputsFrom$ } = this.#lists;
    if (!inputsFrom$) return undefined;
    return deriveWritable(
      () => link$.value?.[key],
      (part) => {
        if (!this.#defs$.peek().has(name)) return;
        const links = inputsFrom$.peek() ?? [];
        const link = link$.peek();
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

const byName = <Named extends { readonly handle: string }>(entries: readonly Named[] = []) =>
  firstByKey(entries, ({ handle }) => handle);

/** One that isn't set is false. */
function flagCell(part$: Writable<boolean | undefined>): Writable<boolean> {
  return deriveWritable(
    () => part$.value ?? false,
    (value) => part$.set(value),
  );
}
