/*
 * Checks that YAML joined from pieces can stand in for YAML parsed in one go. Random texts and
 * long lists go through `parseInPieces`, and the result is compared with an ordinary parse by its
 * data and by the text it is saved as. The other tests limit the time worked, once for a text that
 * can't be cut and once for `parseYaml` after `parseAhead` has filled `parsedBefore`.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { createManifest, type ManifestOf } from "../manifest/manifest";
import { parseAhead, parseInPieces } from "./parse-ahead";
import { RandomYaml } from "./random-yaml";
import { parsedBefore, parseYaml, writeYaml } from "./yaml-text";

/** As many as one likes: SEEDS=10000 npx vitest run --project unit pages/flow/model/yaml/parse-ahead */
const seeds = Number(process.env.SEEDS ?? 150);

type Flow = ManifestOf<"flow">;

const edits: readonly ((flow: Flow) => void)[] = [
  ({ $$ }) => $$.title.set("New"),
  ({ $$ }) => $$.title.set(undefined),
  (flow) => flow.removeNodes(["b"]),
  (flow) => flow.removeNodes(["c"]),
  (flow) => flow.upsertNodes([{ node_id: "z", lists: [[1]], maps: { a: { b: 1 } } }]),
];

/** What a flow of this text says, and what is saved after an edit. */
function outcome(text: string, edit: (flow: Flow) => void) {
  const flow = createManifest("flow", "/flow", text, true);
  const [data, error] = [flow.toJSON(), flow.error$.peek()?.message];
  edit(flow);
  return { data, error, saved: flow.takeText() };
}

test("a file that was read in pieces says the same, and is saved the same after an edit", async () => {
  let read = 0;
  for (let seed = 1; seed <= seeds; seed++) {
    const text = new RandomYaml(seed).write();
    const edit = edits[seed % edits.length]!;
    // Has to come before `parsedBefore` gets the joined document of this text, or both outcomes
    // would rest on the same one.
    const whole = outcome(text, edit);
    for (const length of [20, 100, 300]) {
      const joined = await parseInPieces(text, length);
      if (!joined) continue;
      read++;
      parsedBefore.set(text, [joined]);
      expect(outcome(text, edit), text).toEqual(whole);
    }
  }
  // Texts that can't be joined are skipped above, so this makes sure that enough were compared:
  // with 150 seeds there are 450 tries, and more than 150 must succeed.
  expect(read).toBeGreaterThan(seeds);
});

/**
 * Row 7 is {"name":"it's \"7\"","cups":[7,[1,2]]}, with quotes and brackets that a cut must not
 * fall between. All rows make over 200,000 letters, too many for a first piece that stays uncut.
 */
const rows = Array.from({ length: 5000 }, (_, index) => ({ name: `it's "${index}"`, cups: [index, [1, 2]] }));

test.each([
  ["within brackets", `a: 1\nvalue: ${JSON.stringify(rows)}\n`],
  ["within brackets and without a last line end", `- {a: {b: ${JSON.stringify(rows)}}}`],
  ["within brackets and with a tag", `a: !!seq ${JSON.stringify(rows)}\n`],
  [
    "below each other and with a tag",
    `a: !!seq\n${rows.map((row) => `- ${JSON.stringify(row)}\n`).join("")}`,
  ],
  [
    "below each other",
    `nodes:\n  - node_id: a\n    value:\n${rows.map((row) => `      - ${JSON.stringify(row)}\n`).join("")}b: 2`,
  ],
])("a long list %s is read in pieces", async (_, text) => {
  const document = await parseInPieces(text, 15_000);
  const whole = parseYaml(text);
  expect(document!.toJS()).toEqual(whole.toJS());
  expect(writeYaml(document!)).toBe(writeYaml(whole));
});

test("a file whose quotes nobody closes is given up in a moment", async () => {
  const workedMs = countWork();
  expect(await parseInPieces(`a: {b: "${String.raw`\"`.repeat(80_000)}\n`, 15_000)).toBeUndefined();
  expect(workedMs()).toBeLessThan(1500);
});

test("files that say the same are all read before the page needs them, and can be edited apart", async () => {
  // Some 2,400 letters would count as short, but the aliases stand for 100 times 900 entries, so
  // `parseAhead` has to take it.
  const text = `a: &a [${"1,".repeat(900)}]\nb:\n${"- *a\n".repeat(100)}`;
  const texts: readonly string[] = Array(10).fill(text);
  await parseAhead(...texts);
  const workedMs = countWork();
  const documents = texts.map(parseYaml);
  expect(workedMs()).toBeLessThan(50);
  expect(new Set(documents).size).toBe(texts.length);
});
