import { batch, derive, deriveWritable, type Readable } from "#/base/cell";
import { deriveChildren } from "#/base/derive-children";
import { equalData, sameItems } from "#/base/equality";
import { nextFreeName } from "#/base/free-name";
import { fieldsOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
import { canEditSchema, canEditValue, changePaths, overridesOf, setOverrides } from "./handle-context";
import { nameRefusal } from "./name-refusal";
import {
  addProperty,
  propertiesOf,
  removeProperty,
  renameKey,
  renameProperty,
  setProperty,
  withoutKey,
} from "./object-schema";
import { removeFieldPaths, renameFieldPaths } from "./path-change";
import { fieldsAddedTo, overrideAt, withOverride } from "./schema-override";
import type { ValueWidgetStore } from "./value-widget-store";

/** A field of an object. */
export interface ObjectFieldValue {
  readonly name: string;
  /** Declared by the handle's definition; any other is the node's own. */
  readonly isFixed: boolean;
  readonly widget: ValueWidgetStore;
}

/** The fields of a position that holds an object. */
export class ObjectValue {
  readonly kind = "object";
  /** Those of the definition first, in its order. */
  readonly fields$: Readable<readonly ObjectFieldValue[]>;
  readonly fieldNames$: Readable<readonly string[]>;

  readonly #store: ValueWidgetStore;
  readonly #fixedNames$: Readable<readonly string[]>;
  readonly #addedNames$: Readable<readonly string[]>;

  constructor(store: ValueWidgetStore) {
    const { schema$, context, path } = store;
    this.#store = store;
    this.#fixedNames$ = derive(() => Object.keys(propertiesOf(schema$.value)), sameItems);
    this.#addedNames$ = derive(() => {
      const fixed = new Set(this.#fixedNames$.value);
      const added = fieldsAddedTo(overridesOf(context), path).map(({ name }) => name);
      return added.filter((name) => !fixed.has(name));
    }, sameItems);
    this.fieldNames$ = derive(() => [...this.#fixedNames$.value, ...this.#addedNames$.value], sameItems);
    const fixed$ = deriveChildren(
      () => this.#fixedNames$.value,
      (name) => this.#field(name, true),
    );
    const added$ = deriveChildren(
      () => this.#addedNames$.value,
      (name) => this.#field(name, false),
    );
    this.fields$ = derive(() => [...fixed$.value, ...added$.value], sameItems);
  }

  children(): readonly ValueWidgetStore[] {
    return this.fields$.value.map(({ widget }) => widget);
  }

  /** Tells whether a field may be renamed, removed and get another type. Reads cells, so derive it. */
  canEditField({ isFixed }: ObjectFieldValue): boolean {
    return isFixed ? canEditSchema(this.#store.context) : canEditValue(this.#store.context);
  }

  /** Tells whether there may be a new field after another one, or as the first. Reads cells, so derive it. */
  canAddField(after?: string): boolean {
    const { schema$, value$, context } = this.#store;
    if (this.#joinsDefinition(after)) return true;
    if (!canEditValue(context)) return false;
    if (after !== undefined && this.#addedNames$.value.includes(after)) return true;
    // The node's own fields come after all others.
    const isLast = after === this.#fixedNames$.value.at(-1);
    return isLast && value$ !== undefined && schema$.value?.additionalProperties !== false;
  }

  /**
   * Adds a field after another one, or as the first, of the type of the field before it. It joins the definition where
   * that declares the field before it, or the object itself, and may be changed.
   */
  addField(after?: string): void {
    if (!this.canAddField(after)) return;
    const { schema$, context, path } = this.#store;
    const name = nextFreeName("field", this.fieldNames$.peek());
    if (this.#joinsDefinition(after)) {
      schema$.set(addProperty(schema$.peek(), name, after));
      return;
    }
    const entries = overridesOf(context);
    const added = fieldsAddedTo(entries, path);
    const former = added.find((field) => field.name === after);
    const schema = (former && overrideAt(entries, [...path, former.name])?.schema) ?? {};
    const index = former ? former.index + 1 : added[0]?.index;
    setOverrides(context, withOverride(entries, [...path, name], { schema }, index));
  }

  /** Answers false, and changes nothing, when the new name can't be a field's or is taken. */
  renameField(name: string, newName: string): boolean {
    if (name === newName) return true;
    const { schema$, value$, context, path } = this.#store;
    if (nameRefusal(newName, this.fieldNames$.peek())) return false;
    if (this.#fixedNames$.peek().includes(name)) {
      if (!canEditSchema(context)) return false;
      // The rest follows the definition, whoever changes it.
      schema$.set(renameProperty(schema$.peek(), name, newName));
      return true;
    }
    batch(() => {
      changePaths(context, renameFieldPaths(path, name, newName));
      const fields = fieldsOf(value$?.peek());
      if (Object.hasOwn(fields, name)) value$?.set(Object.fromEntries(renameKey(fields, name, newName)));
    });
    return true;
  }

  removeField(name: string): void {
    const { schema$, value$, context, path } = this.#store;
    const isFixed = this.#fixedNames$.peek().includes(name);
    if (isFixed && !canEditSchema(context)) return;
    batch(() => {
      if (isFixed) schema$.set(removeProperty(schema$.peek(), name));
      changePaths(context, removeFieldPaths(path, name));
      const fields = fieldsOf(value$?.peek());
      if (Object.hasOwn(fields, name)) value$?.set(Object.fromEntries(withoutKey(fields, name)));
    });
  }

  #joinsDefinition(after: string | undefined): boolean {
    const { schemaWidgetType$, context } = this.#store;
    if (!canEditSchema(context)) return false;
    return after === undefined
      ? schemaWidgetType$.value === "object"
      : this.#fixedNames$.value.includes(after);
  }

  #field(name: string, isFixed: boolean): ObjectFieldValue {
    const { schema$, value$, path } = this.#store;
    const fieldSchema$ = deriveWritable<JsonSchema | undefined>(
      () => ownField(propertiesOf(schema$.value), name) as JsonSchema | undefined,
      (schema) => schema$.set(setProperty(schema$.peek(), name, schema ?? {})),
      equalData,
    );
    const fieldValue$ =
      value$ &&
      deriveWritable(
        () => ownField(value$.value, name),
        (value) => this.#setField(name, value),
        equalData,
      );
    return { name, isFixed, widget: this.#store.at([...path, name], fieldSchema$, fieldValue$) };
  }

  /** Writes the object anew, in the order of its fields. What belongs to none of them stays where it is allowed. */
  #setField(name: string, value: unknown): void {
    const { schema$, value$ } = this.#store;
    const former = fieldsOf(value$!.peek());
    const names = this.fieldNames$.peek();
    const others = schema$.peek()?.additionalProperties === false ? [] : Object.keys(former);
    const entries = [...new Set([...names, ...others])]
      .map((key) => [key, key === name ? value : ownField(former, key)] as const)
      .filter(([, field]) => field !== undefined);
    value$!.set(Object.fromEntries(entries));
  }
}

function ownField(value: unknown, name: string): unknown {
  const fields = fieldsOf(value);
  return Object.hasOwn(fields, name) ? fields[name] : undefined;
}
