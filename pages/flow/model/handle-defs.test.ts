/*
 * Checks which schema a new handle inherits and how handles with a package's editor are sorted to
 * the end.
 */
import { expect, test } from "vitest";
import { customWidgetsLast, schemaOfNewHandle } from "./handle-defs";

const handle = (name: string, json_schema = {}) => ({ handle: name, json_schema });
const custom = (name: string) => handle(name, { "ui:widget": "package::widget" });
const number = { type: "number" };

// In the last case `b` has a type but stands under a heading, so nothing is left to inherit and
// the schema is empty.
test.each([
  ["of the last handle", [handle("a"), handle("b", number)], number],
  ["but of no handle of a package's editor", [handle("a", number), custom("b")], number],
  ["nor of one in a group", [handle("a", number), { group: "G" }, handle("b", { type: "null" })], number],
  ["any, where there is none", [{ group: "G" }, handle("b", number)], {}],
])("a new handle takes the type %s", (_case, defs, schema) => {
  expect(schemaOfNewHandle(defs)).toEqual(schema);
});

test("handles with a package's editor come last, groups stay where they are", () => {
  const [a, b, c, d] = [custom("a"), handle("b"), custom("c"), handle("d")];
  // `a` and `c` keep their order among themselves.
  expect(customWidgetsLast([a, b, { group: "G" }, c, d])).toEqual([b, { group: "G" }, d, a, c]);
});
