import { cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { deriveChildren } from "#/base/derive-children";
import { equalData } from "#/base/equality";
import { nextFreeName } from "#/base/free-name";
import type { JsonSchema } from "../model/handle-definition";
import { type SchemaOption, schemaOptionsOf, withSchemaOptions } from "../model/schema-options";
import { type FileFilter, uiOptionsOf, withUiOption } from "../model/ui-options";
import { factsOf, type WidgetKind, widgetKindOf } from "../model/widget-kind";
import { createWidgetSchema } from "../model/widget-schema";
import { nameRefusal } from "./name-refusal";
import { addProperty, propertiesOf, removeProperty, renameProperty, setProperty } from "./object-schema";
import { typeOptionsOf, withTypeOption } from "./type-options";

interface SchemaField {
  readonly name: string;
  readonly widget: SchemaWidgetStore;
}

/**
 * One position in a handle's schema, as its author sets it: the whole, a field, what the items of a list are, or one of
 * several types. It holds nothing but whether it is unfolded. Plain settings are read with `schemaSetting`.
 */
export class SchemaWidgetStore {
  readonly schema$: Writable<JsonSchema | undefined>;
  readonly widgetType$: Readable<WidgetKind>;
  /** Unfolds by itself when a kind with settings is chosen. */
  readonly expanded$: Writable<boolean>;
  /** Between which values, or types, people can choose. */
  readonly options$: Writable<readonly SchemaOption[]>;
  readonly filters$: Writable<readonly FileFilter[]>;
  readonly fields$: Readable<readonly SchemaField[]>;
  /** One for each of several types. */
  readonly types$: Readable<readonly SchemaWidgetStore[]>;

  #items: SchemaWidgetStore | undefined;

  /** That of a whole schema, whose settings show from the start when they are few. */
  static ofWhole(schema$: Writable<JsonSchema | undefined>): SchemaWidgetStore {
    const schema = schema$.peek() ?? {};
    const rows = factsOf(widgetKindOf(schema)).settingRows?.(schema) ?? 0;
    return new SchemaWidgetStore(schema$, rows <= 3);
  }

  constructor(schema$: Writable<JsonSchema | undefined>, startsExpanded = false) {
    this.schema$ = schema$;
    this.widgetType$ = derive(() => widgetKindOf(schema$.value));
    this.expanded$ = expandedCell(this.widgetType$, startsExpanded);
    this.options$ = deriveWritable(
      () => schemaOptionsOf(schema$.value),
      (options) => schema$.set(withSchemaOptions(schema$.peek() ?? {}, options)),
      equalData,
    );
    this.filters$ = deriveWritable(
      () => uiOptionsOf(schema$.value).filters ?? [],
      (filters) => schema$.set(withUiOption(schema$.peek(), "filters", filters)),
      equalData,
    );
    this.fields$ = deriveChildren(
      () => Object.keys(propertiesOf(schema$.value)),
      (name) => ({
        name,
        widget: this.#at(
          (schema) => propertiesOf(schema)[name],
          (schema, property) => setProperty(schema, name, property),
        ),
      }),
    );
    this.types$ = deriveChildren(
      () => typeOptionsOf(schema$.value).keys(),
      (index) =>
        this.#at(
          (schema) => typeOptionsOf(schema)[index],
          (schema, option) => withTypeOption(schema, index, option),
        ),
    );
  }

  /** What the items of a list are. */
  get items(): SchemaWidgetStore {
    return (this.#items ??= this.#at(
      (schema) => schema?.items as JsonSchema | undefined,
      (schema, items) => ({ ...schema, items }),
    ));
  }

  setKind(kind: WidgetKind): void {
    this.schema$.set(createWidgetSchema(kind, this.schema$.peek()));
  }

  /** Adds one after another one, or as the first, for its author to fill. */
  addOption(after = -1): void {
    const value = this.widgetType$.peek() === "anyOf" ? {} : "";
    this.options$.set(this.options$.peek().toSpliced(after + 1, 0, { value, label: "" }));
  }

  /** Declares a field after another one, or as the first. */
  addField(after?: string): void {
    const schema = this.schema$.peek();
    const name = nextFreeName("field", Object.keys(propertiesOf(schema)));
    this.schema$.set(addProperty(schema, name, after));
  }

  /** Answers false, and changes nothing, when the new name can't be a field's or is taken. */
  renameField(name: string, newName: string): boolean {
    if (name === newName) return true;
    const schema = this.schema$.peek();
    if (nameRefusal(newName, Object.keys(propertiesOf(schema)))) return false;
    this.schema$.set(renameProperty(schema, name, newName));
    return true;
  }

  removeField(name: string): void {
    this.schema$.set(removeProperty(this.schema$.peek(), name));
  }

  #at(
    read: (schema: JsonSchema | undefined) => JsonSchema | undefined,
    write: (schema: JsonSchema | undefined, part: JsonSchema) => JsonSchema,
  ): SchemaWidgetStore {
    const { schema$ } = this;
    const part$ = deriveWritable(
      () => read(schema$.value),
      (part) => schema$.set(write(schema$.peek(), part ?? {})),
      equalData,
    );
    return new SchemaWidgetStore(part$);
  }
}

/** Holds until another kind is chosen. */
function expandedCell(kind$: Readable<WidgetKind>, startsExpanded: boolean): Writable<boolean> {
  let count = 0;
  let last = kind$.peek();
  const turn$ = derive(() => {
    if (kind$.value !== last) count++;
    last = kind$.value;
    return count;
  });
  const chosen$ = cell<{ readonly turn: number; readonly expanded: boolean } | undefined>(undefined);
  return deriveWritable(
    () => {
      const turn = turn$.value;
      if (chosen$.value?.turn === turn) return chosen$.value.expanded;
      return turn === 0 ? startsExpanded : factsOf(kind$.value).settingRows !== undefined;
    },
    (expanded) => chosen$.set({ turn: turn$.peek(), expanded }),
  );
}
