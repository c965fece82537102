/*
 * Follows an input's value from what a block proposes, through what a form shows, keeps and
 * checks, to what a run receives. Most tests are tables of partial definitions that are completed
 * with the handle "a". The difference between null and undefined matters throughout: null is
 * handed to the run as a value, while undefined leaves the input out or lets the block's own value
 * step in.
 */
import { expect, test } from "vitest";
import type { InputHandleDef, JsonSchema } from "#/pages/flow/model/handle-definition";
import { checkBySchema } from "#/pages/flow/model/schema-check/check-by-schema";
import { offeredInputs } from "#/pages/flow/workspace/registry/offered-input";
import { createPageI18n } from "#/texts/page-texts";
import { groupInputHandleDefs } from "./group-input-handle-defs";
import { inputFaults } from "./input-fault";
import {
  enteredValueOf,
  type InputValues,
  keptValueOf,
  proposedValueOf,
  shownFromStart,
  valueOf,
} from "./input-values";
import { modelParametersOf } from "./model-parameters";
import { linkInputFiles } from "./readable-inputs";
import { readJson } from "./unreadable-json";

const text: JsonSchema = { type: "string" };
const address: JsonSchema = { type: "string", format: "uri" };
const folder: JsonSchema = { type: "string", "ui:widget": "dir" };
const secret: JsonSchema = { type: "string", contentMediaType: "zavik/secret" };
const save: JsonSchema = { type: "string", "ui:widget": "save" };
const savePdf: JsonSchema = { ...save, "ui:options": { filters: [{ name: "Papers", extensions: ["pdf"] }] } };
/**
 * A file in the user's cloud storage, which a run needs a link for. Paths under
 * /zavik-driver/cloud-storage are handed over unchanged.
 */
const cloudFile = "/zavik-driver/zavik-storage/a.png";

/**
 * Real English texts, so the faults below are compared with the words that a user reads.
 */
const i18n = await createPageI18n("en");
const surroundings = {
  t: i18n.t,
  language: "en",
  checks: { check: async (question: Parameters<typeof checkBySchema>[0]) => checkBySchema(question) },
};

// An undefined fault means that the value passes. The long numbers turn on what a double can hold:
// 1234567890123456789 lies above 2 ** 53 and would be read as 1234567890123456800, while
// 1234567890123456 lies below it and stays exact. In quotes the long one is text and keeps its
// digits.
test.each<[name: string, def: Partial<InputHandleDef>, value: unknown, fault: string | undefined]>([
  ["an empty text", { json_schema: text }, "", "a is required"],
  ["an empty text that is offered", { json_schema: { enum: ["", "b"] } }, "", undefined],
  ["null where nothing else fits", { json_schema: { type: "null" } }, null, undefined],
  ["nothing for an optional input", { json_schema: text, nullable: true }, undefined, undefined],
  ["a number for a text", { json_schema: text }, 3, "Expected type string, but got number"],
  [
    "a text that is too short",
    { json_schema: { ...text, minLength: 3 } },
    "ab",
    expect.stringContaining("3"),
  ],
  ["text that is no JSON", { nullable: true }, readJson("{"), "Invalid JSON"],
  ["words without quotes", {}, readJson(" Oslo"), 'Invalid JSON. Text goes in quotes: "Oslo"'],
  [
    "a number that would become another",
    {},
    readJson('{"id": 1234567890123456789}'),
    expect.stringContaining("too long"),
  ],
  [
    "long numbers that stay",
    {},
    readJson('["1234567890123456789", 1234567890123456, 0.12345678901234567]'),
    undefined,
  ],
  ["files in place of a folder", { json_schema: folder }, ["https://a.test/1"], undefined],
  ["no file in a folder", { json_schema: folder }, [], "a is required"],
  ["a cloud file for an address", { json_schema: address }, cloudFile, undefined],
  ["a secret that nobody has chosen", { json_schema: secret, nullable: true }, "A,b,c", "a is required"],
  ["a chosen secret", { json_schema: secret }, "${{ZV_SECRET:A,b,c}}", undefined],
  ["half an address", { json_schema: address }, "a.test", expect.stringContaining("uri")],
])("%s", async (_, def, value, fault) => {
  const faults = await inputFaults([{ handle: "a", ...def }], { a: value }, surroundings);
  // Some expected faults are matchers such as stringContaining, which toBe wouldn't apply.
  expect(faults.get("a")).toEqual(fault);
});

test("an input may be called like what every record has", async () => {
  // Every plain object inherits a constructor, so a bare lookup in {} would find a function and
  // take the input for filled in.
  const def = { handle: "constructor", json_schema: text };
  expect(valueOf({}, "constructor")).toBeUndefined();
  expect(await inputFaults([def], {}, surroundings)).toEqual(
    new Map([["constructor", "constructor is required"]]),
  );
});

// Expected names are made of the block, the handle and, for files to save, a mark of the time. The
// slashes of "/a/b" become underscores, so the handle can't lead into other folders. A name gets
// the storage path and an extension where the schema names allowed extensions, as savePdf does.
test.each<[name: string, def: Partial<InputHandleDef>, value: unknown]>([
  ["the block's own proposal", { json_schema: { enum: ["s", "m"] }, value: "m" }, "m"],
  ["the first of a list", { json_schema: { enum: ["s", "m"] } }, "s"],
  ["no folder that must be chosen", { json_schema: folder }, undefined],
  ["a new folder where one may do without", { json_schema: folder, nullable: true }, "tea_a"],
  ["a new file for each form", { json_schema: save }, "tea_a_23456789"],
  ["a new file, though its own may not be proposed", { json_schema: save, value: null }, "tea_a_23456789"],
  ["no file where the block does without", { json_schema: save, value: null, nullable: true }, null],
  ["no path that its name spells", { handle: "/a/b", json_schema: save }, "tea__a_b_23456789"],
  [
    "a file of a kind that is allowed",
    { json_schema: savePdf },
    "/zavik-driver/cloud-storage/tea_a_23456789.pdf",
  ],
  [
    "no date that no calendar has",
    { json_schema: { type: "string", format: "date" }, value: "9999999-99-99" },
    undefined,
  ],
  ["no secret that nobody has chosen", { json_schema: secret, value: "A,b,c" }, undefined],
  ["what a switch shows", { json_schema: { type: "boolean" } }, false],
])("an input begins with %s", (_, partial, value) => {
  const def = { handle: "a", ...partial };
  // Both steps get the same time, 123456789, whose last eight digits are the mark _23456789. The
  // name carries it once, even where a place and .pdf are added.
  expect(shownFromStart(proposedValueOf(def, "tea", 123456789), def, 123456789)).toEqual(value);
});

test("an applet begins with what it keeps, and with a new file where its block has to write one", () => {
  // Without a second argument the applet holds the key "a" with undefined.
  const begin = (def: Partial<InputHandleDef>, value?: unknown) =>
    keptValueOf({ a: value }, { handle: "a", ...def }, "tea", 123456789);
  // Null can't stand for a file that has to be written, so a new name takes its place.
  expect(begin({ json_schema: save }, null)).toBe("tea_a_23456789");
  // A name that the applet already keeps gets no mark.
  expect(begin({ json_schema: save }, "b.txt")).toBe("b.txt");
  expect(begin({ json_schema: save, nullable: true })).toBeUndefined();
  // The first option isn't filled in here, unlike in a form, where the same schema begins with
  // "s".
  expect(begin({ json_schema: { enum: ["s", "m"] } })).toBeUndefined();
});

// Emptying an optional input that has the default "b" must give null: valueForRun would replace
// undefined by that default. With an empty default undefined is enough, as the run then gets the
// empty text anyway. Where "" is one of the options it is a choice and stays.
test.each<[name: string, def: Partial<InputHandleDef>, entered: unknown, value: unknown]>([
  ["nothing, in spite of its default", { json_schema: text, nullable: true, value: "b" }, undefined, null],
  ["nothing with an empty default", { json_schema: text, nullable: true, value: "" }, "", undefined],
  ["no address where it was deleted", { json_schema: address, nullable: true }, "", undefined],
  ["the choice of an empty text", { json_schema: { enum: ["", "b"] }, nullable: true }, "", ""],
  ["no text where there must be one", { json_schema: text, value: "b" }, "", ""],
  ["what a switch shows", { json_schema: { type: "boolean" }, value: true }, undefined, false],
])("an input that has been emptied holds %s", (_, partial, entered, value) => {
  expect(enteredValueOf({ handle: "a", ...partial }, entered)).toEqual(value);
});

test("a language model's settings that a block names without a value are as usual", () => {
  // Taken from the function itself, so the test holds when a default changes.
  const usual = modelParametersOf(undefined);
  // The null temperature falls back to the usual one, while 0.9 replaces the usual top_p.
  expect(modelParametersOf({ temperature: null, top_p: 0.9 })).toEqual({ ...usual, top_p: 0.9 });
});

test("headings that head nothing are left out", () => {
  // The same objects are expected back below, in the same order.
  const [a, b, c] = ["a", "b", "c"].map((handle) => ({ handle })) as [
    InputHandleDef,
    InputHandleDef,
    InputHandleDef,
  ];
  // "Empty" is followed at once by another heading and "Last" by nothing, so both go. The input
  // before the first heading belongs to no group.
  const { ungrouped, groups } = groupInputHandleDefs([
    a,
    { group: "Empty" },
    { group: "Size", collapsed: true },
    b,
    c,
    { group: "Last" },
  ]);
  expect(ungrouped).toEqual([a]);
  expect(groups).toEqual([{ group: "Size", defaultCollapsed: true, handleDefs: [b, c] }]);
});

test("no heading is folded over what a run would hand over, or write over", () => {
  // The group asks to be folded each time; the result tells whether that was granted.
  const folded = (value: unknown, initialValues?: InputValues) => {
    const defs = [
      { group: "More", collapsed: true },
      { handle: "a", value },
    ];
    return groupInputHandleDefs(defs, initialValues).groups[0]!.defaultCollapsed;
  };
  const values = ["tea", "/zavik-driver/zavik-storage", cloudFile, "${{ZV_SECRET:A,b,c}}"];
  // The plain text may stay hidden. A storage path, a cloud file and a secret have to be in view.
  expect(values.map((value) => folded(value))).toEqual([true, false, false, false]);
  // Initial values, once given, count in place of the definition's value: a cloud file in them
  // opens the group, and an empty record leaves it folded even though the definition names a cloud
  // file.
  expect([folded("tea", { a: cloudFile }), folded(cloudFile, {})]).toEqual([false, true]);
});

test("a run gets links to cloud files, and everything else as it is", async () => {
  const schemas = { file: address, folder, typed: folder, note: text, spare: text };
  const inputHandleDefs = Object.entries(schemas).map(([handle, json_schema]) => ({ handle, json_schema }));
  // The typed folder is one text and not a list, and the note is plain text that merely looks like
  // a path, so neither gets a link. The spare input has no value.
  const values = {
    file: cloudFile,
    folder: ["https://a.test/1", "/zavik-driver/zavik-storage/photos/"],
    typed: "/zavik-driver/cloud-storage/out",
    note: cloudFile,
  };
  // Paths are asked for one at a time. One that ends in a slash stands for a folder and gives
  // several links.
  const linkFiles = async ([path]: readonly string[]) =>
    path!.endsWith("/") ? ["https://link.test/1", "https://link.test/2"] : ["https://link.test/a"];
  // The two links of photos/ take its place in the list, after the address that was there. Being
  // strict, the comparison also fails if spare appears as a key with undefined.
  expect(await linkInputFiles({ blockName: "tea", inputHandleDefs }, values, linkFiles)).toStrictEqual({
    ...values,
    file: "https://link.test/a",
    folder: ["https://a.test/1", "https://link.test/1", "https://link.test/2"],
  });
});

// Sent is what the run receives: undefined means that the key is absent, null that the proposal
// was withheld. Secrets, the user's own files and impossible dates are withheld even though the
// package names them.
test.each<[name: string, def: Partial<InputHandleDef>, sent: unknown]>([
  ["a number", { json_schema: { type: "number" }, value: 5 }, 5],
  ["a text", { json_schema: text, value: "green" }, "green"],
  ["an option", { json_schema: { enum: ["s", "m"] }, value: "m" }, "m"],
  ["an empty text", { json_schema: text, value: "" }, ""],
  ["nothing", { json_schema: text }, undefined],
  ["a secret", { json_schema: secret, value: "${{ZV_SECRET:A,b,c}}" }, null],
  ["what may be a secret", { json_schema: secret, value: "key" }, null],
  ["a secret as its type's default", { json_schema: { ...text, default: "${{ZV_SECRET:A,b,c}}" } }, null],
  ["a file of the user", { json_schema: address, value: cloudFile }, null],
  ["all files of the user", { json_schema: folder, value: "/zavik-driver/zavik-storage" }, null],
  ["a file of the user to write over", { json_schema: save, value: cloudFile }, null],
  ["a date that no calendar has", { json_schema: { type: "string", format: "date" }, value: "99-99" }, null],
])(
  "where a package proposes %s, a run gets what the form shows, also by an applet that lacks it",
  async (_, partial, sent) => {
    // The definitions pass through offeredInputs first, so the later steps see the proposal as it
    // leaves there. Inputs are nullable unless a row says otherwise.
    const inputHandleDefs = offeredInputs([{ handle: "a", nullable: true, ...partial }]);
    const shown = shownFromStart(proposedValueOf(inputHandleDefs[0]!, "tea", 0), inputHandleDefs[0]!);
    // First the values of a form, then those of an applet that knows nothing of this input. In the
    // second case valueForRun fills in what the form would have shown, and the unknown handle is
    // dropped because linkInputFiles goes by the definitions.
    for (const values of [{ a: shown }, { unknown: "x" }]) {
      // Paths come back unchanged as their own links, so a user's file that slipped through would
      // show in the result.
      const run = await linkInputFiles({ blockName: "tea", inputHandleDefs }, values, async (paths) => paths);
      // Strict equality tells a missing key from one that holds undefined.
      expect(run).toStrictEqual(sent === undefined ? {} : { a: sent });
    }
  },
);
