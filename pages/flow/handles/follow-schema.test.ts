/*
 * Checks what a handle's value and its overrides become when only the schema changes, and what
 * stays when new data comes with the new schema. The cases of the table run through one body that
 * builds the state before and after from two schemas, while the last test sets both states by
 * hand. Every call gets an empty Map, so no value can return from an earlier change.
 */
import { expect, test } from "vitest";
import { followSchema } from "./follow-schema";

const object = (properties: object) => ({ type: "object", properties });
const [text, number] = [{ type: "string" }, { type: "number" }];
/**
 * With a number it makes an entry that selects an option, otherwise one that sets a schema, so
 * chosen(undefined, 1) selects the second option at the root.
 */
const chosen = (path: unknown, selected?: number) => ({
  path,
  ...(selected === undefined ? { schema: text } : { "ui:options": { selected } }),
});

test.each([
  {
    what: "a field of another type loses its value, and what was chosen in it",
    schemas: [object({ a: {}, b: text }), object({ a: number, b: text })],
    value: { a: { c: 1 }, b: "b" },
    overrides: [chosen("a"), chosen(["a", "c"]), chosen("d")],
    left: [{ a: undefined, b: "b" }, [chosen("a"), chosen("d")]],
  },
  {
    what: "a schema that comes late takes nothing away",
    schemas: [undefined, number],
    value: 5,
    overrides: [],
    left: [5, []],
  },
  {
    what: "a renamed field keeps both, in lists too",
    schemas: [
      { type: "array", items: object({ a: {}, b: {} }) },
      { type: "array", items: object({ c: {}, b: {} }) },
    ],
    value: [{ a: 1, b: 2 }, { a: 3 }],
    overrides: [chosen([0, "a"]), chosen([1, "b"]), chosen([0, "c", "old"])],
    left: [
      [{ c: 1, b: 2 }, { c: 3 }],
      [chosen([0, "c"]), chosen([1, "b"])],
    ],
  },
  {
    what: "a date keeps its day without the time",
    schemas: [
      { type: "string", format: "date-time" },
      { type: "string", format: "date" },
    ],
    value: "2027-01-31T12:00:00",
    overrides: [],
    left: ["2027-01-31", []],
  },
  {
    what: "two fields that change places are not renamed",
    schemas: [object({ a: text, b: text }), object({ b: text, a: text })],
    value: { a: "a", b: "b" },
    overrides: [],
    left: [{ a: "a", b: "b" }, []],
  },
  {
    what: "the chosen one of several types is found again when one before it goes",
    schemas: [{ anyOf: [text, number] }, { anyOf: [number] }],
    value: 5,
    overrides: [chosen(undefined, 1)],
    left: [5, [chosen(undefined, 0)]],
  },
  {
    what: "without the chosen type its value goes",
    schemas: [{ anyOf: [text, number] }, { anyOf: [text] }],
    value: 5,
    overrides: [],
    left: [5, []],
  },
])("$what", ({ schemas, value, overrides, left }) => {
  // Both states share one value and one list of overrides, because a difference between them would
  // count as data written along with the schema and would be kept as it is.
  const [before, after] = schemas.map((schema) => ({ schema, value, overrides }));
  const followed = followSchema(before!, after!, new Map());
  expect([followed.value, followed.overrides]).toEqual(left);
});

test("what came together with the new type stays", () => {
  const before = { schema: text, value: "a", overrides: [] };
  // Value and overrides both differ between the two states, so neither is cleared although the
  // schema is another.
  const after = { schema: {}, value: [1], overrides: [chosen(0)] };
  expect(followSchema(before, after, new Map())).toMatchObject({ value: [1], overrides: [chosen(0)] });
});
