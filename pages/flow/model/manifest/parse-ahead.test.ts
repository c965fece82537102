import { expect, test } from "vitest";
import { parseInPieces } from "./parse-ahead";
import { RandomYaml } from "./random-yaml";
import { parseYaml, writeYaml } from "./yaml-text";

/** As many as one likes: SEEDS=10000 npx vitest run --project unit pages/flow/model/manifest/parse-ahead */
const seeds = Number(process.env.SEEDS ?? 150);

/**
 * What stood within brackets is indented like the first lists and maps, and these may be others here. A name for a place
 * stays where references to others are written out elsewhere.
 */
const compared = (text: string) => text.replaceAll("\t", " ").replaceAll(/^ +|(?: &\w+)?[ \r]*$| &\w+/gm, "");

test("a file says the same in pieces, and comes out the same", async () => {
  let read = 0;
  for (let seed = 1; seed <= seeds; seed++) {
    const text = new RandomYaml(seed).write();
    const whole = parseYaml(text);
    const [data, written] = whole.errors.length > 0 ? [] : [whole.toJS() as unknown, writeYaml(whole)];
    for (const length of [20, 100, 300]) {
      const joined = await parseInPieces(text, length);
      if (!joined) continue;
      read++;
      expect(joined.toJS(), text).toEqual(data);
      expect(compared(writeYaml(joined)), text).toBe(compared(written!));
    }
  }
  expect(read).toBeGreaterThan(seeds);
});

const rows = Array.from({ length: 5000 }, (_, index) => ({ name: `it's "${index}"`, cups: [index, [1, 2]] }));

test.each([
  ["within brackets", `a: 1\nvalue: ${JSON.stringify(rows)}\n`],
  ["within brackets and without a last line end", `- {a: {b: ${JSON.stringify(rows)}}}`],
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
  const start = performance.now();
  expect(await parseInPieces(`a: {b: "${String.raw`\"`.repeat(80_000)}\n`, 15_000)).toBeUndefined();
  expect(performance.now() - start).toBeLessThan(1500);
});
