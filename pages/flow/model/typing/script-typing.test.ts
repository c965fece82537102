/*
 * Compares the whole declaration text for each script language, built from one shared list of
 * handles. That list takes the schema walk through imported names, lists, unions, choices and
 * objects, so a change in any of these spellings shows up here.
 */
import { expect, test } from "vitest";
import { scriptTyping } from "./script-typing";

const defs = [
  { handle: "key", json_schema: { contentMediaType: "zavik/credential" }, nullable: true },
  { handle: "model", json_schema: { "ui:widget": "llm::model" }, nullable: true },
  {
    handle: "words",
    json_schema: { type: "array", items: { anyOf: [{ type: "string" }, { type: "null" }] } },
  },
  { handle: "size", json_schema: { enum: ["s", 1] }, nullable: true },
  { handle: "some", json_schema: { anyOf: [{ type: "integer" }, {}] } },
  {
    handle: "point",
    json_schema: { type: "object", properties: { x: { type: "number" }, y: {} }, required: ["x"] },
  },
  { handle: "map", json_schema: { type: "object" }, nullable: true },
];

test("a script is told the types of its inputs and outputs, in its own language", () => {
  // The nullable "model" gets no null, and neither does "map", whose record type counts as final.
  // In "some" the empty schema allows everything, which swallows the integer. Only "x" is
  // required, so "y" is optional.
  expect(scriptTyping("typescript", defs, []))
    .toBe(`import type { CredentialInput, LLMModelOptions } from "@zavik/types/ruvane";
type Inputs = {
  key: CredentialInput | null;
  model: LLMModelOptions;
  words: (string | null)[];
  size: "s" | 1 | null;
  some: any;
  point: { x: number; y?: any };
  map: Record<string, any>;
};
type Outputs = {
};
`);
  expect(scriptTyping("javascript", [], defs.slice(0, 1))).toBe(`/**
 * @import { CredentialInput } from "@zavik/types/ruvane";
 * @typedef {{
 * }} Inputs;
 * @typedef {{
 *   key: CredentialInput | null;
 * }} Outputs;
 */
`);
  // Without inputs there is an alias instead of a class. The union in "words" keeps its
  // parentheses inside the list, "point" loses its fields, and "map" is joined with None, unlike
  // in TypeScript.
  expect(scriptTyping("python", [], defs)).toBe(`import typing
from ruvane import CredentialInput, LLMModelOptions
Inputs = dict[str, typing.Any]
class Outputs(typing.TypedDict):
    key: typing.NotRequired[CredentialInput | None]
    model: typing.NotRequired[LLMModelOptions]
    words: typing.NotRequired[list[(str | None)]]
    size: typing.NotRequired[typing.Literal["s", 1] | None]
    some: typing.NotRequired[typing.Any]
    point: typing.NotRequired[dict]
    map: typing.NotRequired[dict | None]
`);
});
