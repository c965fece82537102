/*
 * Walks the old and the new schema of a handle side by side and works out which value, overrides
 * and remembered paths belong to the new one. The walk goes from the root down through fields,
 * list items and chosen options; a position returns its new value, while changes of paths gather
 * in the shared overrides and viewChanges. A rename is applied before the fields below are
 * visited, because these look up overrides by the new paths. Equal data before and after means
 * that only the schema moved; data that differs counts as written with the new schema.
 */
import { deepEqual, equalData } from "#/base/equality";
import { fieldsOf } from "#/base/read-fields";
import { dateFormatOf, formatDateValue, parseDateValue } from "../model/date-value";
import type { JsonSchema } from "../model/handle-definition";
import { uiOptionsOf, withUiOption } from "../model/ui-options";
import { widgetKindOf } from "../model/widget-kind";
import { propertiesOf, renameKey } from "./object-schema";
import { changeEntryPaths, clearPaths, type PathChange, renameFieldPaths } from "./path-change";
import { overrideAt, withOverride } from "./schema-override";
import { type SchemaPath, textOfPath } from "./schema-path";
import { typeOptionsOf } from "./type-options";

interface Position {
  readonly schema: JsonSchema | undefined;
  readonly value: unknown;
}

export interface HandleState extends Position {
  readonly overrides: readonly unknown[];
}

/** What positions have held, by their paths and kinds, so that a type that is changed by mistake costs nothing. */
export type FormerValues = Map<string, unknown>;

interface Followed {
  readonly value: unknown;
  readonly overrides: readonly unknown[];
  /** For what is remembered of positions. */
  readonly viewChanges: readonly PathChange[];
}

/**
 * Lets a handle's value follow its schema, whoever has changed that: a field that is renamed takes what it holds along,
 * and a value goes when its type does, unless the new type was written together with a value of its own.
 */
export function followSchema(before: HandleState, after: HandleState, formerValues: FormerValues): Followed {
  return new Following(before, after, formerValues);
}

/**
 * The whole walk runs inside the constructor, so a finished instance is itself the result.
 */
class Following implements Followed {
  readonly value: unknown;
  readonly viewChanges: PathChange[] = [];
  overrides: readonly unknown[];

  readonly #formerValues: FormerValues;
  readonly #cameWithOverrides: boolean;

  constructor(before: HandleState, after: HandleState, formerValues: FormerValues) {
    this.#formerValues = formerValues;
    this.#cameWithOverrides = !equalData(before.overrides, after.overrides);
    this.overrides = after.overrides;
    // Comes last, since the walk reads and changes the fields set above.
    this.value = this.#follow([], before, after);
  }

  /** Answers the new value of a position. */
  #follow(path: SchemaPath, before: Position, after: Position): unknown {
    // A block that loads late, or is gone for a while, changes no type.
    if (!before.schema || !after.schema || deepEqual(before.schema, after.schema)) return after.value;
    const kind = widgetKindOf(after.schema);
    if (widgetKindOf(before.schema) !== kind) return this.#changeKind(path, before, after);
    switch (kind) {
      case "object":
        return this.#followFields(path, before, after);
      case "array":
        return this.#followItems(path, before, after);
      case "anyOf":
      case "oneOf":
        return this.#followOption(path, before, after);
      case "date":
        return this.#followFormat(before, after);
      default:
        return after.value;
    }
  }

  #changeKind(path: SchemaPath, before: Position, after: Position): unknown {
    if (!equalData(before.value, after.value)) return after.value;
    const keyOf = ({ schema }: Position) => `${widgetKindOf(schema)} ${textOfPath(path)}`;
    // Remembered under kind and path together, so one position can keep a text and a number side
    // by side, and "mine" comes back when a number turns into a string again.
    this.#formerValues.set(keyOf(before), before.value);
    // Among the overrides, the entries below this position go and its own stays: for the path a,
    // ["a", "c"] is dropped and "a" is kept.
    this.#change(clearPaths(path), clearPaths(path, true));
    const key = keyOf(after);
    if (this.#formerValues.has(key)) return this.#formerValues.get(key);
    return widgetKindOf(after.schema) === "null" ? null : undefined;
  }

  /** A day with its time stays the same day where only days are taken. */
  #followFormat(before: Position, after: Position): unknown {
    const [former, format] = [dateFormatOf(before.schema!), dateFormatOf(after.schema!)];
    const isText = typeof after.value === "string" && equalData(before.value, after.value);
    const date = isText && former !== format ? parseDateValue(after.value) : undefined;
    return date ? formatDateValue(date, format) : after.value;
  }

  #followFields(path: SchemaPath, before: Position, after: Position): unknown {
    const [former, current] = [propertiesOf(before.schema), propertiesOf(after.schema)];
    const renamed = renamedKey(former, current);
    let value = after.value;
    // A value that has changed as well is taken to use the new names already, so nothing is moved.
    if (renamed && equalData(before.value, after.value)) {
      this.#change(renameFieldPaths(path, ...renamed));
      if (Object.hasOwn(fieldsOf(value), renamed[0]))
        value = Object.fromEntries(renameKey(fieldsOf(value), ...renamed));
    }
    // A renamed field isn't visited, as its new name is missing from the former fields and its
    // schema is the same anyway. A field that left the schema isn't visited either, and what it
    // held stays in the value.
    for (const name of Object.keys(current).filter((key) => Object.hasOwn(former, key))) {
      const held = fieldsOf(value)[name];
      const field = this.#follow(
        [...path, name],
        { schema: former[name], value: fieldsOf(before.value)[name] },
        { schema: current[name], value: held },
      );
      if (!equalData(held, field)) value = { ...fieldsOf(value), [name]: field };
    }
    return value;
  }

  #followItems(path: SchemaPath, before: Position, after: Position): unknown {
    if (!Array.isArray(after.value)) return after.value;
    const itemsOf = ({ schema }: Position) => schema?.items as JsonSchema | undefined;
    const former: readonly unknown[] = Array.isArray(before.value) ? before.value : [];
    // An item that loses its value becomes null, because JSON can't hold undefined in a list.
    return after.value.map(
      (item: unknown, index) =>
        this.#follow(
          [...path, index],
          { schema: itemsOf(before), value: former[index] },
          { schema: itemsOf(after), value: item },
        ) ?? null,
    );
  }

  #followOption(path: SchemaPath, before: Position, after: Position): unknown {
    const [former, current] = [typeOptionsOf(before.schema), typeOptionsOf(after.schema)];
    const override = overrideAt(this.overrides, path);
    // Without a selection the first option counts as chosen.
    const index = uiOptionsOf(override).selected ?? 0;
    // Options may have come or gone before the chosen one.
    const place =
      former.length === current.length ? -1 : current.findIndex((each) => deepEqual(each, former[index]));
    // With as many options as before, the chosen one is taken to be edited in place, so the two
    // schemas at the same index are followed under the same path.
    if (place < 0) {
      const at = (options: readonly JsonSchema[], { value }: Position) => ({ schema: options[index], value });
      return this.#follow(path, at(former, before), at(current, after));
    }
    // When [text, number] with index 1 loses text, number stands at 0, and the entry must say so
    // or it would point past the end.
    if (place !== index && !this.#cameWithOverrides) {
      this.overrides = withOverride(this.overrides, path, withUiOption(override, "selected", place));
    }
    return after.value;
  }

  #change(change: PathChange, viewChange = change): void {
    this.viewChanges.push(viewChange);
    // Overrides that arrived with the new schema already use its paths, so changing them here
    // would move them twice.
    if (!this.#cameWithOverrides) this.overrides = changeEntryPaths(this.overrides, change);
  }
}

/** The former and the new name, where nothing but one name has changed. */
function renamedKey(before: object, after: object): readonly [string, string] | undefined {
  const [former, current] = [Object.keys(before), Object.keys(after)];
  // Compares names by position: {a, b} to {c, b} differs at index 0 alone and gives a and c, while
  // {a, b} to {b, a} differs at two places and is no rename.
  const changed = former.flatMap((key, index) => (key === current[index] ? [] : [index]));
  if (former.length !== current.length || changed.length !== 1) return undefined;
  const [name, newName] = [former[changed[0]!]!, current[changed[0]!]!];
  // The schemas must match too, or the pair counts as one field gone and another added.
  return deepEqual(before[name as never], after[newName as never]) ? [name, newName] : undefined;
}
