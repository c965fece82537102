/*
 * Runs random chains of edits on one flow text and checks after each step that the saved text and
 * the flow in memory agree. The seed picks the starting layout and every edit after it, so a
 * failing seed can be run again. Each step edits the flow, takes its text and opens that text as a
 * second flow to compare with. Nodes and entries that kept their names must also still have their
 * comments and own keys.
 */
import { expect, test } from "vitest";
import { parse } from "yaml";
import { seededRandom } from "#/base/seeded-random";
import type { InputHandleDef } from "../handle-definition";
import { createManifest, type ManifestOf } from "./manifest";

const names = ["a", "b", "c", "d", "e"];
/**
 * Drawn with random(11), the number of entries here, so one added at the end stays undrawn until
 * that bound grows. Written bare, "- 1" would read back as a list.
 */
const values = [
  undefined,
  null,
  0,
  "x",
  "two\nlines",
  "yes",
  "- 1",
  [],
  [1, [2]],
  {},
  { b: 1, a: { c: [] } },
];

/** Each entry has a comment and a key of its own, which must stay with it. */
const entryOf = (name: string) =>
  `    # about ${name}\n    - ${"handle"}: ${name}\n      own: ${name}   # its own\n      value: {k: [1, 2]}\n`;
/**
 * The replacement that indents the entries also puts two spaces after their last line end; the one
 * after it takes them off, so that "# end" starts in the first column.
 */
const text = `title: 'T'
nodes:
${names.map((name) => `  # node ${name}\n  - node_id: ${name}\n    mark: ${name}\n`).join("")}
  - node_id: v
    values:
${names.map(entryOf).join("").replaceAll(/^/gm, "  ").replace(/ +$/, "")}# end
`;

const styles = [
  text,
  text.replaceAll(/^ {2}/gm, ""),
  text.replaceAll(/^ {2}/gm, "    "),
  text.replaceAll("\n", "\r\n"),
];

/** As many as one likes: SEEDS=10000 npx vitest run --project unit pages/flow/model/manifest/random */
const seeds = Number(process.env.SEEDS ?? 30);

type Flow = ManifestOf<"flow">;
type Random = (below: number) => number;

const edits: readonly ((flow: Flow, random: Random) => void)[] = [
  ({ $$ }, random) => $$.title.set(["T", "a: b", "#", "long ".repeat(40), undefined][random(5)]),
  ({ $$ }, random) => $$.description.set(["one", "one\ntwo\n", " lead\n  more", undefined][random(4)]),
  (flow, random) => flow.removeNodes([names[random(5)]!]),
  (flow, random) => flow.renameNode(names[random(5)]!, `n${random(9)}`),
  (flow, random) => flow.upsertNodes([{ node_id: `m${random(9)}`, title: "New", inputs_def: [] }]),
  (flow, random) =>
    changeValues(flow, (defs) =>
      defs.toSpliced(random(6), 0, { handle: `f${random(99)}`, value: values[random(11)] }),
    ),
  (flow, random) => changeValues(flow, (defs) => defs.toSpliced(random(6), 1)),
  (flow, random) => changeValues(flow, (defs) => [...defs.slice(random(5)), ...defs.slice(0, 1)]),
  (flow, random) => {
    const changed = random(5);
    const value = values[random(11)];
    changeValues(flow, (defs) => defs.map((def, index) => (index === changed ? { ...def, value } : def)));
  },
  (flow, random) => {
    const renamed = random(5);
    changeValues(flow, (defs) =>
      defs.map((def, index) => (index === renamed ? { ...def, handle: `r${random(99)}` } : def)),
    );
  },
];

/**
 * The map keeps handles unique: a repeated one stays at its first place with its last def. Of a,
 * b, c, d, e, slice(0) with the first appended gives a, b, c, d, e, a, which folds back to the
 * five, while slice(2) gives c, d, e, a and drops b.
 */
function changeValues(
  flow: Flow,
  change: (defs: readonly InputHandleDef[]) => readonly InputHandleDef[],
): void {
  const node = flow.nodes.peek("v");
  if (node?.nodeType !== "value") return;
  const defs = new Map(change(node.$.values.peek() ?? []).map((def) => [def.handle, def]));
  node.$$.values.set([...defs.values()]);
}

test("after any edits the text says what the objects say, and what stayed has kept its comments", () => {
  for (let seed = 1; seed <= seeds; seed++) {
    const next = seededRandom(seed);
    const random: Random = (below) => Math.floor(next() * below);
    let saved = styles[seed % styles.length]!;
    let flow = createManifest("flow", "/flow", saved, true);
    for (let step = 0; step < 12; step++) {
      edits[random(edits.length)]!(flow, random);
      const before = saved;
      // Without a new text, the last one still has to match the flow.
      saved = flow.takeText() ?? saved;
      const at = `seed ${seed}, step ${step}\n${before}\n-----\n${saved}`;
      const reopened = createManifest("flow", "/flow", saved, true);
      expect(reopened.error$.peek(), at).toBeUndefined();
      expect(parse(saved), at).toEqual(flow.toJSON());
      expect(valuesOf(reopened), at).toEqual(valuesOf(flow));
      const lines = saved.replaceAll("\r\n", "\n");
      for (const name of names) {
        if (lines.includes(`node_id: ${name}\n`))
          expect(lines, at).toMatch(new RegExp(`# node ${name}\n *- node_id: ${name}\n +mark: ${name}\n`));
        if (lines.includes(`handle: ${name}\n`))
          expect(lines, at).toMatch(
            new RegExp(`# about ${name}\n *- handle: ${name}\n +own: ${name} +# its own\n`),
          );
      }
      // One time in three the next edits go to a freshly read flow, otherwise to the tree that
      // earlier edits have changed.
      if (random(3) === 0) flow = reopened;
    }
  }
});

function valuesOf(flow: Flow): unknown {
  const node = flow.nodes.peek("v");
  return [flow.$.title.peek(), flow.$.description.peek(), node?.nodeType === "value" && node.$.values.peek()];
}
