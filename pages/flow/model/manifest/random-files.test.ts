/*
 * Checks edits of randomly written flow files against the same edits made on plain data. The first
 * test makes one edit per file, compares the text outside the edited place letter by letter and
 * looks for lost comments. The second puts scrambled data in place of a whole node, up to twice
 * per file, and compares what the text says with what was put in. Both write their files from the
 * seed, so a failing one can be written again, and both skip files with mistakes.
 */
import { expect, test } from "vitest";
import { isMap, parse, parseDocument, type YAMLMap, type YAMLSeq } from "yaml";
import { seededRandom } from "#/base/seeded-random";
import type { HandleInputFrom } from "../handle-link";
import { RandomYaml } from "../yaml/random-yaml";
import { parseYaml, writeYaml } from "../yaml/yaml-text";
import { createManifest, type ManifestOf } from "./manifest";

/** As many as one likes: SEEDS=10000 npx vitest run --project unit pages/flow/model/manifest/random-files */
const seeds = Number(process.env.SEEDS ?? 150);

type Flow = ManifestOf<"flow">;
type Fields = Readonly<Record<string, unknown>>;
type Data = Fields & { readonly nodes: readonly Fields[] };

/**
 * One edit told twice: `make` does it through the flow, `result` on the plain data of the file,
 * and the test expects both to come out equal.
 */
interface Edit {
  readonly make: (flow: Flow) => void;
  readonly result: (data: Data) => Fields;
  /** The field, or the node, that it changes. */
  readonly place: string;
  /** Whether comments go with what it removes. */
  readonly removes?: boolean;
}

const field = (key: "title" | "description" | "icon", value: string | undefined): Edit => ({
  make: ({ $$ }) => $$[key].set(value),
  // With undefined the key stays here without a value, which `toEqual` takes for a missing one.
  result: (data) => ({ ...data, [key]: value }),
  place: key,
  removes: value === undefined,
});

const nodeB = (make: Edit["make"], change: (node: Fields) => readonly Fields[]): Edit => ({
  make,
  result: ({ nodes, ...data }) => ({
    ...data,
    nodes: nodes.flatMap((node) => (node["node_id"] === "b" ? change(node) : [node])),
  }),
  place: "b",
});

type Inputs = readonly HandleInputFrom[];
/**
 * The same `change` runs on the flow and on the plain data, with an empty list where `inputs_from`
 * is missing. Only `make` asks for a task, so a file whose b is of another kind would fail the
 * comparison.
 */
const inputs = (change: (inputs: Inputs) => Inputs): Edit =>
  nodeB(
    (flow) => {
      const node = flow.nodes.peek("b");
      if (node?.nodeType === "task") node.$$.inputs_from.set(change(node.$$.inputs_from.peek() ?? []));
    },
    (node) => [{ ...node, inputs_from: change((node["inputs_from"] ?? []) as Inputs) }],
  );

const newNode = { node_id: "z", title: "two\nlines", own: [1, { a: " x\ny" }] };
const edits: readonly Edit[] = [
  field("title", "New"),
  field("description", "one\ntwo\n"),
  field("icon", "a: b"),
  field("title", undefined),
  field("icon", undefined),
  nodeB(
    (flow) => flow.renameNode("b", "b2"),
    (node) => [{ ...node, node_id: "b2" }],
  ),
  {
    ...nodeB(
      (flow) => flow.removeNodes(["b"]),
      () => [],
    ),
    removes: true,
  },
  {
    make: (flow) => flow.upsertNodes([newNode]),
    result: (data) => ({ ...data, nodes: [...data.nodes, newNode] }),
    place: "",
  },
  inputs((list) => [...list, { handle: "new", value: [1] }]),
  inputs((list) => [{ handle: "new", value: "a\n\nb" }, ...list]),
  { ...inputs(([first, ...list]) => (first ? [{ ...first, value: "a\nb" }, ...list] : [])), removes: true },
  {
    ...inputs(([first, ...list]) => (first ? [{ ...first, value: [{ a: [] }] }, ...list] : [])),
    removes: true,
  },
  { ...inputs((list) => list.slice(1)), removes: true },
];

test("whatever way a file is written, an edit changes its own place and nothing else", () => {
  let read = 0;
  for (let seed = 1; seed <= seeds; seed++) {
    const file = new RandomYaml(seed);
    const text = file.write();
    const document = parseYaml(text);
    if (document.errors.length > 0) continue;
    read++;
    const blocks = writeYaml(document);
    if (file.isPlain) expect(blocks, `seed ${seed}`).toBe(text);
    const { make, result, place, removes } = edits[seed % edits.length]!;
    const flow = createManifest("flow", "/flow", text, true);
    make(flow);
    const written = flow.takeText() ?? text;
    const at = `seed ${seed}\n${text}\n-----\n${written}`;
    const data = parseDocument(text).toJS() as Data;
    expect(parse(written), at).toEqual(result(data));
    // An edit that changes nothing, such as taking away an icon that isn't there, leaves the file
    // in its own spelling, while the checks below only fit the spelling of `writeYaml`.
    if (written === text) continue;
    expect(writeYaml(parseYaml(written)), at).toBe(written);
    const [before, after] = around(blocks, place);
    expect(written.slice(0, before.length), at).toBe(before);
    expect(written.slice(written.length - after.length), at).toBe(after);
    // Marks such as c12c that also occur in the data stand within strings, so they don't count as
    // comments.
    const comments = text.match(/c\d+c/g)?.filter((comment) => !JSON.stringify(data).includes(comment)) ?? [];
    if (!removes) expect(written.match(/c\d+c/g) ?? [], at).toEqual(expect.arrayContaining(comments));
  }
  expect(read).toBeGreaterThan(seeds * 0.7);
});

/**
 * Among these are strings that mean something else when written bare: "# c" turns into a comment,
 * "- a" into a list, "a: b" into a map. Others have line ends or leading spaces that not every
 * spelling keeps.
 */
const texts = [
  "x",
  "a\nb",
  "a\n\n",
  " lead\nx",
  "",
  "\n",
  " ",
  "# c",
  "- a",
  "a: b",
  "@x",
  "%x",
  "---\nx",
  "a \n \n",
  "\tx\ny",
];

/** Puts something else here and there into given data. */
function changed(data: unknown, below: (limit: number) => number): unknown {
  const text = () => texts[below(texts.length)]!;
  const other = () =>
    [text(), text(), 1.5, null, [], {}, [[text()], text()], { [text()]: [text()], a: text() }][below(8)];
  if (below(5) === 0) return other();
  if (typeof data !== "object" || data === null) return data;
  // Lists pass through here as well, with their indexes as keys, which the last line drops again.
  // A child is changed further one time in three.
  const entries = Object.entries(data).map(([key, own]) => [key, below(3) > 0 ? own : changed(own, below)]);
  if (below(3) === 0) entries.splice(below(entries.length + 1), 1);
  if (below(3) === 0) entries.splice(below(entries.length + 1), 0, [text(), other()]);
  if (below(3) === 0) entries.reverse();
  return Array.isArray(data) ? entries.map(([, own]) => own) : Object.fromEntries(entries);
}

test("whatever takes the place of whatever, the file says what the flow holds", () => {
  for (let seed = 1; seed <= seeds; seed++) {
    const next = seededRandom(seed);
    const below = (limit: number) => Math.floor(next() * limit);
    let text = new RandomYaml(seed).write();
    const flow = createManifest("flow", "/flow", text, true);
    for (let step = 0; step < 2 && !flow.error$.peek(); step++) {
      const { nodes, ...data } = flow.toJSON() as Data;
      const place = below(nodes.length);
      const { node_id } = nodes[place] as { node_id: string };
      // Whatever came out is spread into a record: "x" gives { 0: "x" }, and null or a number
      // gives no fields. The id comes last so that it wins and the same node is replaced.
      const node = { ...(changed(nodes[place], below) as object), node_id };
      flow.upsertNodes([node]);
      const written = flow.takeText() ?? text;
      const at = `seed ${seed}\n${text}\n-----\n${written}`;
      expect(parse(written), at).toEqual({
        ...data,
        nodes: nodes.map((own, index) => (index === place ? node : own)),
      });
      expect(writeYaml(parseYaml(written)), at).toBe(written);
      text = written;
    }
  }
});

/** What stands in a file before and after a field or node, without the comments next to it. A new node comes last. */
function around(text: string, place: string): readonly [string, string] {
  const { items } = parseDocument(text).contents as YAMLMap<{ value: string; range: number[] }, YAMLSeq>;
  const found = items.find(({ key }) => key.value === place);
  const nodes = items.find(({ key }) => key.value === "nodes")!.value!;
  const node = nodes.items.find((item) => isMap(item) && item.get("node_id") === place) as
    | YAMLMap
    | undefined;
  // Without a matching field or node both cuts fall at the end of the node list.
  const start = found?.key.range[0] ?? node?.range![0] ?? nodes.range![1];
  const end = found?.value?.range![1] ?? node?.range![1] ?? nodes.range![1];
  // For icon in the lines "title: A", "# x", "icon: b" and "nodes: []", the line that is cut into
  // is dropped on both sides, then "# x" as a comment, which leaves "title: A" before and "nodes:
  // []" after.
  const before = text.slice(0, start).split("\n").slice(0, -1);
  const after = text.slice(end).split("\n").slice(1);
  const isBlank = (line: string | undefined) => line !== undefined && /^\s*(?:#.*)?\r?$/.test(line);
  while (isBlank(before.at(-1))) before.pop();
  while (isBlank(after[0])) after.shift();
  return [before.join("\n"), after.join("\n")];
}
