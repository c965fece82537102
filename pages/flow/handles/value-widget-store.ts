import { batch, cell, derive, deriveWritable, type Readable, untracked, type Writable } from "#/base/cell";
import { equalData, shallowEqual } from "#/base/equality";
import type { JsonSchema } from "../model/handle-definition";
import { factsOf, type WidgetKind, widgetKindOf } from "../model/widget-kind";
import { createWidgetSchema } from "../model/widget-schema";
import { AnyOfValue } from "./any-of-value";
import { ArrayValue } from "./array-value";
import { canEditSchema, canEditValue, type HandleContext, overridesOf, setOverrides } from "./handle-context";
import { valueTypeOf } from "./handle-error";
import { propertiesOf } from "./object-schema";
import { ObjectValue } from "./object-value";
import { changeEntryPaths, clearPaths, type PathRecord } from "./path-change";
import { overrideAt, type SchemaOverride, withOverride } from "./schema-override";
import { type SchemaPath, textOfPath } from "./schema-path";
import { readValue, type ShownValue } from "./shown-value";
import { vaultFaultOf } from "./vault-fault";

/** So many levels unfold by themselves. All of a thousand would take the page with them. */
const mostUnfolded = 10;

/** Of a longer list no more is drawn at first. */
const mostBelow = 110;

/** What stands below a position, where its kind has fields, items or several types. */
type ValueContents = ObjectValue | ArrayValue | AnyOfValue;

/**
 * One position in a handle's value: the whole, a field, an item, or the chosen one of several types. It holds nothing
 * itself: its cells show and change what its handle holds, so nobody need dispose it. Each is made when somebody asks for
 * it, for a node may have hundreds of values, and most of them are plain.
 */
export class ValueWidgetStore {
  readonly context: HandleContext;
  readonly path: SchemaPath;
  /** What the handle's definition demands here. */
  readonly schema$: Writable<JsonSchema | undefined>;
  readonly value$: Writable<unknown> | undefined;

  #overrideSchema$: Writable<SchemaOverride | undefined> | undefined;
  #schemaWidgetType$: Readable<WidgetKind> | undefined;
  #widgetType$: Readable<WidgetKind> | undefined;
  #shown$: Readable<ShownValue> | undefined;
  #contents$: Readable<ValueContents | undefined> | undefined;
  #isExpandable$: Readable<boolean> | undefined;
  #warning$: Readable<string | undefined> | undefined;
  #collapsed$: Writable<boolean> | undefined;
  #height$: Writable<number | undefined> | undefined;

  constructor(
    context: HandleContext,
    path: SchemaPath,
    schema$: Writable<JsonSchema | undefined>,
    value$: Writable<unknown> | undefined,
  ) {
    this.context = context;
    this.path = path;
    this.schema$ = schema$;
    this.value$ = value$;
  }

  get overrideSchema$(): Writable<SchemaOverride | undefined> {
    const { context, path } = this;
    return (this.#overrideSchema$ ??= deriveWritable(
      () => overrideAt(overridesOf(context), path),
      (override) => {
        const entries = withOverride(overridesOf(context), path, override);
        // What was chosen below was chosen for the former type.
        setOverrides(context, changeEntryPaths(entries, clearPaths(path)));
      },
      equalData,
    ));
  }

  /** The kind that the definition demands. */
  get schemaWidgetType$(): Readable<WidgetKind> {
    return (this.#schemaWidgetType$ ??= derive(() => widgetKindOf(this.schema$.value)));
  }

  /** The kind that is edited: where the definition leaves it open, that which the node has chosen. */
  get widgetType$(): Readable<WidgetKind> {
    return (this.#widgetType$ ??= derive(() => this.readKind()));
  }

  /** The same position as people see it. */
  get shown$(): Readable<ShownValue> {
    return (this.#shown$ ??= derive(() => readValue(this), shallowEqual));
  }

  get contents$(): Readable<ValueContents | undefined> {
    return (this.#contents$ ??= derive(() => this.#contents(this.widgetType$.value)));
  }

  /** Whether there is more to edit than fits into one line. */
  get isExpandable$(): Readable<boolean> {
    return (this.#isExpandable$ ??= derive(() => this.#isExpandable()));
  }

  /** What is wrong here or below, as a key of the designer's texts. */
  get warning$(): Readable<string | undefined> {
    return (this.#warning$ ??= derive(() => this.#warning()));
  }

  /** Is decided for as long as the position is there when somebody first draws it. */
  get collapsed$(): Writable<boolean> {
    if (this.#collapsed$) return this.#collapsed$;
    const isDeep = this.path.length > mostUnfolded;
    const own$ = entryCell(this.context.collapsed$, textOfPath(this.path), isDeep);
    const hasRoom = untracked(() => own$.value || this.context.rowRoom.take(this.#rowsBelow()));
    return (this.#collapsed$ = hasRoom ? own$ : foldedAtFirst(own$));
  }

  get height$(): Writable<number | undefined> {
    return (this.#height$ ??= entryCell<number | undefined>(
      this.context.height$,
      textOfPath(this.path),
      undefined,
    ));
  }

  /** The same as `widgetType$`, for who reads other cells too and keeps what comes of it. */
  readKind(): WidgetKind {
    const declared = widgetKindOf(this.schema$.value);
    if (declared !== "any" && declared !== "variable") return declared;
    const chosen = widgetKindOf(this.overrideSchema$.value?.schema);
    return chosen === "any" && Array.isArray(this.value$?.value) ? "array" : chosen;
  }

  /** Changes what the definition demands. The value of the former kind goes, and comes back with its kind. */
  setSchemaKind(kind: WidgetKind): void {
    this.schema$.set(createWidgetSchema(kind, this.schema$.peek()));
  }

  /** Chooses a type for the node alone, where the definition leaves it open. */
  chooseKind(kind: WidgetKind): void {
    const former = this.overrideSchema$.peek();
    batch(() => {
      this.overrideSchema$.set({ ...former, schema: createWidgetSchema(kind, former?.schema) });
      if (kind === "any") this.value$?.set(undefined);
      if (kind === "null") this.value$?.set(null);
    });
  }

  /** Only the whole value may be left empty on purpose. Reads a cell, so derive it. */
  isNullable(): boolean {
    return this.path.length === 0 && this.context.nullable$.value;
  }

  /** Takes the value away. */
  clear(): void {
    this.value$?.set(this.isNullable() ? null : undefined);
  }

  /** Sets a value that fits, where none is or one of another type: the block's, or what the kind begins with. */
  reset(): void {
    const { valueType, initial } = factsOf(this.widgetType$.peek());
    const given = this.path.length === 0 ? this.context.defaultValue$?.peek() : undefined;
    const isNull = given === null && this.isNullable() && this.value$?.peek() !== null;
    const fits = given != null && (!valueType || valueTypeOf(given) === valueType);
    this.value$?.set(isNull || fits ? given : (initial?.(this.schema$.peek() ?? {}) ?? null));
  }

  /** The store of a position below this one, or of another type for this one. */
  at(path: SchemaPath, schema$: Writable<JsonSchema | undefined>, value$ = this.value$): ValueWidgetStore {
    return new ValueWidgetStore(this.context, path, schema$, value$);
  }

  #contents(kind: WidgetKind): ValueContents | undefined {
    switch (kind) {
      case "object":
        return new ObjectValue(this);
      case "array":
        return new ArrayValue(this);
      case "anyOf":
      case "oneOf":
        return new AnyOfValue(this);
      default:
        return undefined;
    }
  }

  #rowsBelow(): number {
    if (!this.isExpandable$.value) return 0;
    const contents = this.contents$.value;
    // Each item of a list may have thousands of fields, which are made when they are drawn.
    const below = contents?.kind === "object" ? contents.fieldNames$.value : contents?.children();
    return Math.min(below?.length ?? 1, mostBelow);
  }

  #isExpandable(): boolean {
    const declared = this.schemaWidgetType$.value;
    const kind = this.widgetType$.value;
    const holdsValue = this.value$ !== undefined;
    if (kind !== "object") return holdsValue && ["text", "array", "anyOf", "oneOf"].includes(kind);
    if (declared === "any" || canEditSchema(this.context)) return true;
    const schema = this.schema$.value;
    const hasFields = Object.keys(propertiesOf(schema)).length > 0;
    return hasFields || (holdsValue && schema?.additionalProperties !== false);
  }

  #warning(): string | undefined {
    if (!this.value$ || !canEditValue(this.context)) return undefined;
    const contents = this.contents$.value;
    if (contents) {
      for (const { warning$ } of contents.children()) if (warning$.value) return warning$.value;
      return undefined;
    }
    const kind = this.widgetType$.value;
    const value = this.value$.value;
    if ((kind === "file" || kind === "dir") && value === "") return "$filePathEmpty";
    // The row reports these for the whole value.
    const isInVault = (kind === "secret" || kind === "credential") && this.path.length > 0;
    return isInVault && this.context.vault ? vaultFaultOf(kind, value, this.context.vault) : undefined;
  }
}

/** Folded until somebody unfolds it, whatever is remembered. */
function foldedAtFirst(own$: Writable<boolean>): Writable<boolean> {
  const waits$ = cell(true);
  return deriveWritable(
    () => waits$.value || own$.value,
    (isFolded) =>
      batch(() => {
        waits$.set(false);
        own$.set(isFolded);
      }),
  );
}

function entryCell<T>(record$: Writable<PathRecord<NonNullable<T>>>, text: string, absent: T): Writable<T> {
  return deriveWritable<T>(
    () => record$.value[text] ?? absent,
    (value) => record$.set({ ...record$.peek(), [text]: value } as PathRecord<NonNullable<T>>),
  );
}
