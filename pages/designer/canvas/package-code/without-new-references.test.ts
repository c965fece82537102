/*
 * Writes one value over another through withoutNewReferences and looks at which of the two the
 * cell then holds. A write is taken whole or not at all, and a refusal warns once. References
 * count wherever they stand: inside longer text, deep in lists, or as keys.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { withoutNewReferences } from "./without-new-references";

const secret = "${{ZV_SECRET:Custom,mydb,user}}";
const other = "${{ZV_CREDENTIAL:Google,mail,7}}";
/**
 * Under this schema a plain text such as "Custom,mydb,user" counts as a reference without its
 * wrapping.
 */
const vaultSchema = { contentMediaType: "zavik/secret", type: "string" };

test.each([
  ["a", "b", {}, true],
  ["a", secret, {}, false],
  ["a", `Bearer ${other} and more`, {}, false],
  ["a", { deep: [{ [secret]: 1 }] }, {}, false],
  ["a", "${{ZV_SECRET:Custom,mydb,user", {}, false],
  ["a", "${{\n\v ZV_SECRET:Custom,mydb,user}}", {}, false],
  [{ login: secret }, [secret, "and", secret], {}, true],
  [{ login: secret }, [secret, other], {}, false],
  ["a", "Custom,mydb,user", {}, true],
  ["a", "Custom,mydb,user", vaultSchema, false],
  [secret, "", vaultSchema, true],
  [{}, { properties: { town: vaultSchema } }, {}, false],
  [{}, { type: "string", "ui:widget": "secret" }, {}, false],
  [vaultSchema, { ...vaultSchema, enum: ["Custom,mydb,user"] }, undefined, false],
])("where a value is %j, the code of a package may write %j: %4$s", (value, next, schema, isTaken) => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const value$ = cell<unknown>(value);
  // Without a schema the value serves as its own, as in the last row.
  withoutNewReferences(value$, schema && cell(schema)).set(next);
  expect(value$.peek()).toEqual(isTaken ? next : value);
  expect(warn).toHaveBeenCalledTimes(isTaken ? 0 : 1);
});
