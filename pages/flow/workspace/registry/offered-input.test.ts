/*
 * Checks what a package may propose for the inputs of its blocks. Values that stand for a secret
 * or file of the user become null, and types whose choices hold such values are emptied, while
 * ordinary proposals pass unchanged. Further tests cover what concerns all inputs of a block
 * together: repeated names, and the room that their values share. There a refused value is
 * undefined instead of null, which leaves it to the cloud.
 */
import { expect, test, vi } from "vitest";
import { offeredInput, offeredInputs } from "./offered-input";

/**
 * A secret can be written as this full reference or as the three bare parts inside it. The tests
 * use both, since an input meant for secrets takes the bare form too.
 */
const secret = "${{ZV_SECRET:Custom,mydb,user}}";
const passport = "/zavik-driver/zavik-storage/passport.pdf";
const text = { type: "string" };
const vaultType = { ...text, contentMediaType: "zavik/secret" };
const fileType = { ...text, "ui:widget": "file" };
const listType = { type: "array", items: fileType };

// The last column tells whether the value stays. Several plain texts are refused because their
// input may get another type later, yet three words with commas, or a sentence that mentions a
// path, aren't enough. In the row with the detour, slice(13) cuts off "/zavik-driver", so the path
// resolves to `passport` again although it is spelled differently.
test.each([
  ["a text", text, "Lisbon, Porto, Faro", true],
  ["a reference in a text", text, `Bearer ${secret}`, false],
  ["a reference deep down", {}, { logins: [secret] }, false],
  ["a secret", vaultType, "Custom,mydb,user", false],
  ["a secret with quotes in its name", vaultType, 'Mine,my"db,user', false],
  ["a credential by its id alone", { ...text, "ui:widget": "credential" }, 'x",mail,7', false],
  ["a text that is a secret once its type changes", text, "Custom,mydb,user", false],
  ["a service's secret in a text", text, "OpenAI,OpenAI,OPENAI_API_KEY", false],
  ["a list of services", text, "AWS,Azure,GCP", true],
  ["a credential", { ...text, "ui:widget": "credential" }, "google_oauth2,mail,7", false],
  ["a file of the user", fileType, passport, false],
  ["a file of the user among others", listType, ["https://a.test/b.pdf", passport], false],
  ["all files of the user", listType, ["/zavik-driver/zavik-storage/"], false],
  ["the folder with which file inputs begin", fileType, "/zavik-driver/zavik-storage", false],
  ["a file of the user by a detour", fileType, `/x/..//zavik-driver/.${passport.slice(13)}`, false],
  ["a file of the user by its address", listType, [`file://${passport.replace("-", "%2D")}`], false],
  ["a file of the user by another address", listType, `file:${passport}`, false],
  ["a file of the user by a link to all files", fileType, `/proc/self/root${passport}`, false],
  ["a text that speaks of the user's files", text, `Reads ${passport}`, true],
  ["a text that is a file of the user once its type changes", text, passport, false],
  ["a file of the user by the other name of their storage", text, "/zavik-driver/cloud-storage/a.pdf", false],
  ["all that the user has", text, "/zavik-driver/", false],
  ["a file of the web", fileType, "https://a.test/b.pdf", true],
  [
    "a place for what it makes among the user's files",
    { ...text, "ui:widget": "dir" },
    `${passport}/pages`,
    false,
  ],
  ["a new folder for what it makes", { ...text, "ui:widget": "dir" }, "pages", true],
])("a package may propose %s: %4$s", (_, json_schema, value, isTaken) => {
  const def = { handle: "a", json_schema, value };
  // A refused value has to be null, as the cloud would fill in the package's own proposal if there
  // were none. The type stays, because only the value was at fault.
  expect(offeredInput(def)).toEqual(isTaken ? def : { ...def, value: null });
});

// The labels show harmless words where the choice behind them is a secret or a file, so the values
// have to be judged. In the last row the three words with commas stand in a description, which
// nobody can choose, and the type stays.
test.each([
  [{ enum: ["small", secret], "ui:options": { labels: ["Small", "Large"] } }, false],
  [{ enum: ["small", passport], "ui:options": { labels: ["Small", "Large"] } }, false],
  [{ type: "array", uniqueItems: true, items: { ...vaultType, enum: ["Custom,mydb,user"] } }, false],
  [{ anyOf: [text, { ...vaultType, description: "For Slack, Discord, Reddit" }] }, true],
])(
  "a package's choices offer nothing of the user's, whatever they are called: %j",
  (json_schema, isTaken) => {
    const def = { handle: "size", json_schema };
    // The result also has schema_overrides set to undefined, which toEqual treats like a missing
    // field.
    expect(offeredInput(def)).toEqual(isTaken ? def : { ...def, value: null, json_schema: {} });
  },
);

test("two inputs of one name are one, of which nobody can tell what it gets", () => {
  const choices = { enum: [passport, "b"], "ui:options": { labels: ["Small", "Large"] } };
  const defs = [
    { handle: "size", json_schema: choices },
    { group: "more" },
    { handle: "size", json_schema: fileType, value: "b" },
  ];
  // The first of the two keeps its place but loses its value and type, the second is dropped with
  // its "b", and the group between them isn't touched.
  expect(offeredInputs(defs)).toEqual([{ handle: "size", value: null, json_schema: {} }, { group: "more" }]);
});

test("what a package proposes is left to the cloud where no field could show it", () => {
  // The story has 1,300,000 letters. The other two refused texts have only about 30,000, so length
  // alone doesn't decide. "cups" still fits at the end, because a refused value uses up none of
  // the shared room.
  const defs = [
    "tea",
    "a long story ".repeat(1e5),
    "بسم".repeat(1e4),
    `a${"\u0301".repeat(3e4)}`,
    "cups",
  ].map((value, index) => ({
    handle: `${index}`,
    value,
  }));
  expect(offeredInputs(defs).map(({ value }) => value)).toEqual([
    "tea",
    undefined,
    undefined,
    undefined,
    "cups",
  ]);
});

test("what nests without measure is never written out: indented, it would be a thousand times as long", () => {
  // Written compactly this has 4,000 letters. Indented by two spaces for each level it would have
  // about 8 million.
  const nested: unknown = JSON.parse("[".repeat(2000) + "]".repeat(2000));
  // The spy still calls the real function and records its results, so the longest text ever
  // written can be measured. If nothing is written, Math.max gives -Infinity, which counts as
  // short.
  const write = vi.spyOn(JSON, "stringify");
  const [{ value } = {}] = offeredInputs([{ handle: "a", value: nested }]);
  const longest = Math.max(...write.mock.results.map((result) => String(result.value).length));
  // Put back before the check, so that a failure doesn't leave the spy in place.
  write.mockRestore();
  expect({ value, isShort: longest < 10_000 }).toEqual({ value: undefined, isShort: true });
});
