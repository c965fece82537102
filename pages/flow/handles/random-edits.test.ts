/*
 * Makes random edits to a handle and mirrors each one in a plain tree of positions, then compares
 * the two after every step. The same child index picks a position in both trees, so the model must
 * keep fields and items in the order of the store. From the model come the value, heights and
 * types that the handle must then hold. All draws come from the seed, so the seed and step in a
 * failure's message are enough to find the edit again.
 */
import { expect, test } from "vitest";
import { seededRandom } from "#/base/seeded-random";
import type { JsonSchema } from "../model/handle-definition";
import { readPath, type SchemaPath, textOfPath } from "./schema-path";
import { testHandle } from "./test-handle";
import type { ValueWidgetStore } from "./value-widget-store";

/** What a position must be, whatever has been done around it. */
interface Position {
  readonly kind: "object" | "array" | "string";
  /** Declared by the schema; the node itself has chosen the type of any other. */
  readonly isFixed: boolean;
  /** The height that it was given, a different one for each. */
  height?: number | undefined;
  text?: string | undefined;
  /** An object or list that holds nothing may also not be there. */
  isThere: boolean;
  fields: [string, Position][];
  items: Position[];
}

const kinds = ["object", "array", "string"] as const;
/** As many as one likes: SEEDS=10000 npx vitest run --project unit pages/designer/handles */
const seeds = Number(process.env.SEEDS ?? 100);

test("whatever is renamed, copied, removed or added, each field and item keeps its value, type and height", () => {
  for (let seed = 1; seed <= seeds; seed++) {
    const next = seededRandom(seed);
    const random = (below: number) => Math.floor(next() * below);
    let height = 0;
    using handle = testHandle({ schema: { type: "object" }, value: {} });
    const root = newPosition("object", true);

    /** Gives a new position a type, a value and a height. */
    const fill = (store: ValueWidgetStore, isFixed: boolean): Position => {
      const position = newPosition(kinds[random(3)]!, isFixed);
      // The type of a declared field must leave no entry among the overrides, which is why the
      // expected types hold only positions that aren't fixed.
      if (isFixed) store.setSchemaKind(position.kind);
      else store.chooseKind(position.kind);
      // The text is built for every kind, so the counter rises even for an object or a list. From
      // 6, a string gets "text 7" and its mark is then 8, so no two texts or heights are alike.
      store.value$!.set({ object: {}, array: [], string: `text ${++height}` }[position.kind]);
      if (position.kind === "string") position.text = `text ${height}`;
      return position;
    };
    const mark = (store: ValueWidgetStore, position: Position) => {
      store.height$.set((position.height = ++height));
    };

    for (let step = 0; step < 25; step++) {
      const [store, position] = choose(handle.row.widget, root, random);
      const contents = store.contents$.peek();
      if (contents?.kind === "object") {
        const names = contents.fieldNames$.peek();
        // One draw in so many goes past the end and gives no name. Removing and renaming are then
        // skipped, and a field is added as the first.
        const name = names[random(names.length + 1)];
        const index = position.fields.findIndex(([key]) => key === name);
        const action = random(4);
        if (action === 0 && name !== undefined) {
          contents.removeField(name);
          position.fields.splice(index, 1);
        } else if (action === 1 && name !== undefined) {
          // The second choice is a name already taken, or the field's own, for which renaming
          // answers true and changes nothing. The model follows only where the answer is true.
          const newName = [`n${step}`, names[0]!, "", "__proto__"][random(4)]!;
          if (contents.renameField(name, newName)) position.fields[index]![0] = newName;
        } else {
          contents.addField(name);
          const field = contents.fields$.peek().find((each) => !names.includes(each.name))!;
          const own = fill(field.widget, field.isFixed);
          mark(field.widget, own);
          // Where the new field stands is for the store to decide, so the model reads the place
          // back.
          position.fields.splice(contents.fieldNames$.peek().indexOf(field.name), 0, [field.name, own]);
        }
      } else if (contents?.kind === "array") {
        // Runs from -1 to the last item. At -1 nothing can be removed, and the new item becomes
        // the first.
        const index = random(position.items.length + 1) - 1;
        if (index >= 0 && random(3) === 0) {
          contents.removeItem(index);
          position.items.splice(index, 1);
        } else {
          contents.addItem(index);
          const item = contents.items$.peek()[index + 1]!;
          const former = position.items[index];
          // A copied item is itself there, with an empty text if it is a string, while the fields
          // within it stay without a value. Without an item before it, the new one gets a random
          // kind.
          const own = former ? { ...copyOf(former), text: "", isThere: true } : fill(item, false);
          mark(item, own);
          position.items.splice(index + 1, 0, own);
        }
      }
      const expected = describe(root);
      // Fields whose value is undefined vanish from the text on both sides, so a copied field that
      // was never filled doesn't count as a difference.
      const at = `seed ${seed}, step ${step}`;
      // As text, so that the order of fields counts too.
      expect(JSON.stringify(handle.value$.peek()), at).toBe(JSON.stringify(expected.value));
      expect(handle.height$.peek(), at).toEqual(expected.heights);
      expect(typesIn(handle.schemaOverrides$.peek()), at).toEqual(expected.types);
    }
  }
});

function newPosition(kind: Position["kind"], isFixed: boolean): Position {
  return { kind, isFixed, isThere: true, fields: [], items: [] };
}

/** A copy has the same types and fields, and nothing in them. */
function copyOf({ kind, fields }: Position): Position {
  // Items and heights are left behind on purpose: a copied list starts empty, and only the copied
  // item gets a new height.
  const copies = fields.map(([name, field]): [string, Position] => [name, copyOf(field)]);
  return { ...newPosition(kind, false), isThere: false, fields: copies };
}

function choose(
  store: ValueWidgetStore,
  position: Position,
  random: (below: number) => number,
): [ValueWidgetStore, Position] {
  const children = [...position.fields.map(([, field]) => field), ...position.items];
  const index = random(children.length + 1);
  // The index after the last child finds none, which makes this position the choice; one without
  // children always ends here.
  const child = store.contents$.peek()?.children()[index];
  return child ? choose(child, children[index]!, random) : [store, position];
}

function describe(root: Position) {
  const heights: Record<string, number> = {};
  const types: Record<string, unknown> = {};
  const valueOf = (position: Position, path: SchemaPath): unknown => {
    if (position.height) heights[textOfPath(path)] = position.height;
    if (!position.isFixed) types[textOfPath(path)] = position.kind;
    const fields = position.fields.map(([name, field]) => [name, valueOf(field, [...path, name])] as const);
    const items = position.items.map((item, index) => valueOf(item, [...path, index]));
    // Stays true once set. A copied object that gets a filled field exists from then on, and
    // remains as an empty object when that field is removed.
    position.isThere ||= items.length > 0 || fields.some(([, value]) => value !== undefined);
    if (position.kind === "string") return position.text;
    if (!position.isThere) return undefined;
    return position.kind === "array" ? items : Object.fromEntries(fields);
  };
  // The walk fills both maps on its way, so one call yields all three.
  return { value: valueOf(root, []), heights, types };
}

function typesIn(overrides: readonly unknown[] = []): Record<string, unknown> {
  // Each entry is taken to have a readable path and a type; one left behind by a removed field
  // shows up as a surplus key.
  const entries = overrides as readonly { readonly path: unknown; readonly schema: JsonSchema }[];
  return Object.fromEntries(entries.map(({ path, schema }) => [textOfPath(readPath(path)!), schema.type]));
}
