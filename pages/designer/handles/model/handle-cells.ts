import { derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { mapPreserving } from "#/base/preserving";
import { type HandleGroup, type InputHandleDef, isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { HandleInputFrom } from "#/pages/flow/model/handle-link";

/** The lists of a manifest in which a handle stands. What is set in a list that can't be edited is ignored. */
interface HandleLists {
  readonly defs$: Writable<readonly (InputHandleDef | HandleGroup)[] | undefined>;
  /** Of a node: its own values. Without it, the definition holds the value. */
  readonly inputsFrom$?: Writable<readonly HandleInputFrom[] | undefined>;
}

/** Shows the parts of one handle as cells over those lists, each of which writes its own part alone. */
export function handleCells(name: string, { defs$, inputsFrom$ }: HandleLists) {
  const def$ = derive(() => findDef(defs$.value, name));
  const link$ = inputsFrom$ && derive(() => inputsFrom$.value?.find(({ handle }) => handle === name));

  /** Whoever is still editing a handle that has gone doesn't bring it back. */
  const ofDef = <Key extends keyof InputHandleDef>(key: Key) =>
    partCell(def$, key, (part) =>
      defs$.set(mapPreserving(defs$.peek(), (def) => (isDefOf(def, name) ? { ...def, [key]: part } : def))),
    );
  const ofLink = <Key extends "value" | "schema_overrides" | "serialize_for_cache">(key: Key) =>
    link$ &&
    partCell(link$, key, (part) => {
      const links = inputsFrom$.peek() ?? [];
      if (!def$.peek()) return;
      if (!link$.peek()) inputsFrom$.set([...links, { handle: name, [key]: part }]);
      else inputsFrom$.set(links.map((link) => (link.handle === name ? { ...link, [key]: part } : link)));
    });
  const serializeForCache$ = ofLink("serialize_for_cache");
  return {
    schema$: ofDef("json_schema"),
    kind$: ofDef("kind"),
    description$: ofDef("description"),
    executorName$: ofDef("executor_name"),
    nullable$: flagCell(ofDef("nullable")),
    value$: ofLink("value") ?? ofDef("value"),
    schemaOverrides$: (ofLink("schema_overrides") ?? ofDef("schema_overrides")) as Writable<
      readonly unknown[] | undefined
    >,
    ...(serializeForCache$ && { serializeForCache$: flagCell(serializeForCache$) }),
    isConnected$: derive(() => {
      const { from_node = [], from_flow = [] } = link$?.value ?? {};
      return from_node.length + from_flow.length > 0;
    }),
  };
}

function partCell<Whole extends object, Key extends keyof Whole>(
  whole$: Readable<Whole | undefined>,
  key: Key,
  write: (part: Whole[Key] | undefined) => void,
): Writable<Whole[Key] | undefined> {
  return deriveWritable(() => whole$.value?.[key], write, equalData);
}

/** One that isn't set is false. */
function flagCell(part$: Writable<boolean | undefined>): Writable<boolean> {
  return deriveWritable(
    () => part$.value ?? false,
    (value) => part$.set(value),
  );
}

function findDef(
  defs: readonly (InputHandleDef | HandleGroup)[] | undefined,
  name: string,
): InputHandleDef | undefined {
  return defs?.find((def): def is InputHandleDef => isDefOf(def, name));
}

function isDefOf(def: InputHandleDef | HandleGroup, name: string): def is InputHandleDef {
  return !isHandleGroup(def) && def.handle === name;
}
