/*
 * Checks which verdict `valueFit` gives for pairs of kind and value, above all around null and
 * unset values.
 */
import { expect, test } from "vitest";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { valueFit } from "./value-fit";

/**
 * The options are numbers, so the text "2" is an `enumError`: options are compared by value and
 * type, not by how they read.
 */
const sizes = { enum: [1, 2] };

// Undefined never counts as null, even where null is allowed, and a null that is itself an option
// fits before nullability is asked.
test.each<[WidgetKind, JsonSchema, unknown, boolean, ReturnType<typeof valueFit>]>([
  ["string", {}, 5, false, "typeError"],
  ["string", {}, undefined, true, "typeError"],
  ["string", {}, null, true, "null"],
  ["string", {}, null, false, "typeError"],
  ["integer", {}, 5, false, "fits"],
  ["select", sizes, 2, false, "fits"],
  ["select", sizes, "2", false, "enumError"],
  ["select", sizes, null, true, "null"],
  ["select", { enum: [null] }, null, true, "fits"],
  ["binary", {}, undefined, false, "fits"],
])("a %s of %j with the value %j, nullable %j: %s", (kind, schema, value, isNullable, fit) => {
  expect(valueFit(kind, schema, value, isNullable)).toBe(fit);
});
