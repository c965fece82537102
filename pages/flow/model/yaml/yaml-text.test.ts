/*
 * Checks that YAML files survive being read and written: a text goes through `parseYaml`, is
 * edited in some tests, and what `writeYaml` returns is compared letter by letter or parsed again.
 * The tests in the middle cover what may change on the way, such as brackets that become blocks,
 * missing quotes and moved nodes. Those towards the end set limits for time, size and nesting,
 * beyond which a file gets a `TooLongError` among its errors instead of data.
 */
import { expect, test } from "vitest";
import type { Document, Node, Scalar, YAMLMap, YAMLSeq } from "yaml";
import { countWork } from "#/base/count-work";
import { parseInPieces } from "./parse-ahead";
import { copyOf } from "./yaml-layout";
import { parseInSteps, parseYaml, setScalar, writeYaml } from "./yaml-text";

/**
 * The texts are compared exactly, so each blank and line end in them counts. `\x20` is a blank at
 * the end of a line, which an editor could strip unseen. The test that moves nodes cuts its
 * expected parts out of the first text by searching for words like "icon" and "# between", so
 * these have to stay there.
 */
const files = {
  "quotes, numbers, comments and folded texts": `# head
title: "A flow"   # the name
icon: ':carbon:x:'
version: 1.10
size: 0x1F
nothing: ~
empty:
list: []
description: >
  A long text that
  goes on here

  and there
literal: |
    four
      deeper

nodes:
  - node_id: a#1   # first
    title: plain text
      over two lines
    # why
    quoted: "one
      two"

  # between
  - node_id: b
  - not a node
# end
`,
  "lists that are not indented": `nodes:\n- node_id: a\n  inputs_from:\n  - handle: x\n    value: >-\n      one\n      two\n- node_id: b\n`,
  "four spaces": `ui:\n    blocks:\n        - a\n        - b\nname: x\n`,
  "lines of Windows": `title: a\r\nnodes:\r\n  - node_id: a\r\n    text: |\r\n      one\r\n      two\r\n`,
  "comments below empty values": `a:
# about b
b: 1
list:
  - one:

  # about two
  - two:
# the end
`,
  "texts that end in blanks, and keys of several lines": `nodes: # all of them
  - prompt: |-
      Question:\x20
      Answer:\x20
    ? ${"a long key ".repeat(12)}
      that goes on
    : 1
`,
  "the marks of a document, and odd distances": `%YAML 1.2
---
title:   Far away\t# c

nodes:
     -   node_id: a
         own:
          b: 1
         # the end of a
...
`,
  "comments only": `# nothing here yet\n`,
  "an empty file": "",
};

test.each(Object.entries(files))("a file with %s comes out as it was read", async (_, text) => {
  expect(writeYaml(parseYaml(text))).toBe(text);
  // `parseInPieces` may answer nothing for a text; then only the way through `parseYaml` is
  // checked for it.
  const inPieces = await parseInPieces(text, 20);
  if (inPieces) expect(writeYaml(inPieces)).toBe(text);
});

// New blocks follow the habits of the file: its list begins right below `nodes:` without further
// blanks, so the one below `value:` does too. An empty list keeps its brackets, as a block can't
// show that it has no entries.
test("inline lists and maps become blocks, and then stay", () => {
  const blocks = writeYaml(parseYaml("nodes:\n- {node_id: a, value: [1, 'two'], none: []}\n"));
  expect(blocks).toBe("nodes:\n- node_id: a\n  value:\n  - 1\n  - 'two'\n  none: []\n");
  expect(writeYaml(parseYaml(blocks))).toBe(blocks);
});

// In a block, YAML allows at most 1,024 characters for a key that stands before its colon without
// a question mark, so the one of 1,100 can't simply be copied over from the brackets.
test.each([
  ["a name of 1,100 letters", JSON.stringify({ a: { ["k".repeat(1100)]: 1 } })],
  ["a reference within a name", "x: &a tea\n*a : 1\n{{*a}}: 2\n? [&b b, {c: *a}]\n: 3\n"],
  ["pairs, bytes and dates", "a: !!pairs [x: 1, x: 2]\nb: !!binary aGk=\nc: !!timestamp 2026-01-03\n"],
])("an inline file with %s says the same as a block", (_, text) => {
  const data: unknown = parseYaml(text).toJS();
  expect(parseYaml(writeYaml(parseYaml(text))).toJS()).toEqual(data);
  // Dates, bytes or maps of JavaScript would pass the comparison above, since both sides hold
  // them. They don't survive JSON, so this line makes sure that the data is plain.
  expect(JSON.parse(JSON.stringify(data))).toEqual(data);
});

test("comments within inline lists and maps stay with their neighbours", () => {
  const text = `nodes: [ # all
  { node_id: a, # first
    title: A }, # so far
  # to come
  { node_id: b }
]
`;
  // A block has no closing bracket behind which "# so far" could stay, and between the dash and
  // the fields it would part them. So it moves above its entry.
  expect(writeYaml(parseYaml(text))).toBe(`nodes: # all
  # so far
  - node_id: a # first
    title: A
  # to come
  - node_id: b
`);
});

test("what most readers refuse without quotes can be read, and gets them", () => {
  const document = parseYaml("name: @me/tea\ntitle: %known% # theirs\nlist: [`a`]\n");
  // The parser does complain about these texts, but `parsePartInSteps` takes such errors out and
  // remembers their places when there is no real mistake besides them.
  expect(document.errors).toEqual([]);
  expect(writeYaml(document)).toBe('name: "@me/tea"\ntitle: "%known%" # theirs\nlist:\n  - "`a`"\n');
});

test("a file with a mistake says where it is, and shows what can be read of it", () => {
  const broken = parseYaml(`name: @me/tea\ntitle: ${"Tea ".repeat(20)}: more\n`);
  expect(broken.toJS()).toMatchObject({ name: "@me/tea" });
  // The message shows ten of the twenty words. The caret has seven blanks before it, the length of
  // "title: ", and so points at column 8.
  const place = /mappings at line 2, column 8:\n\ntitle: Tea (?:Tea ){9}\n {7}\^\n$/;
  expect(broken.errors.map(String)).toEqual([expect.stringMatching(place)]);
});

test("nodes come out in another document as they stood in their own, moved or copied", () => {
  const former = files["quotes, numbers, comments and folded texts"];
  const [from, to] = [parseYaml(former), parseYaml("nodes:\n- node_id: x\n")] as Document<YAMLMap>[];
  // Items 1 to 8 are the fields from `icon` to `literal`. They are the very nodes of the other
  // document, while the entry of `nodes` below is a copy, so both ways are covered.
  to!.contents!.items.push(...from!.contents!.items.slice(1, 9));
  (to!.get("nodes") as YAMLSeq<Node>).items.push(copyOf(from!.getIn(["nodes", 0]) as Node));
  const part = (start: string, end: string) => former.slice(former.indexOf(start), former.indexOf(end));
  // The list in the target file isn't indented, so the node is expected two blanks further left,
  // with its comments and the second lines of its texts.
  const node = part("  - node_id: a", "\n  # between").replaceAll(/^ {2}/gm, "");
  expect(writeYaml(to!)).toBe(`nodes:\n- node_id: x\n${node}${part("icon", "\nnodes:")}`);
});

// The last column is the number of errors. In the last two files references multiply what is
// there: 20,000 numbers written out 90 times would be 1.8 million, so one error is expected in
// place of the data.
test.each<[string, string, number]>([
  ["30,000 fields", Array.from({ length: 30_000 }, (_, index) => `key${index}: 1`).join("\n"), 0],
  ["a line of 50,000 mistakes", '"a" '.repeat(50_000), 1],
  ["two fields of one name", "a: 1\nb: 2\na: 3", 1],
  [
    "100,000 blank lines below 800 levels",
    `${Array.from({ length: 800 }, (_, depth) => `${" ".repeat(depth)}a:\n`).join("")}${"\n".repeat(100_000)}# end`,
    0,
  ],
  [
    "4,000 names and references",
    Array.from({ length: 4000 }, (_, index) => `a${index}: &name${index} 1\nb${index}: *name${index}`).join(
      "\n",
    ),
    0,
  ],
  ["a list that is written out 90 times", `a: &a [${"1,".repeat(20_000)}]\nb:\n${"- *a\n".repeat(90)}`, 1],
  [
    "a long text that is written out 90 times",
    `a: &a ${"tea ".repeat(50_000)}\nb:\n${"- *a\n".repeat(90)}`,
    1,
  ],
])("reads a file with %s in a moment", (_, text, errors) => {
  const workedMs = countWork();
  expect(parseYaml(text).errors).toHaveLength(errors);
  expect(workedMs()).toBeLessThan(3000);
});

// `checkLength` counts a comma as four and the library's lexer gives two tokens for a number, so
// 170,000 numbers in a line make 1,020,000, just above `mostTokens`. The deeply nested files are
// too short for it to count at all: 40,003 letters times three stay below a million. Other limits
// have to refuse them.
test.each([
  ["of 300,000 entries is refused unread", "- 1\n".repeat(300_000), "TooLongError"],
  [
    "of 170,000 numbers in one line is refused, as below each other",
    `- [${"1,".repeat(170_000)}]`,
    "TooLongError",
  ],
  ["of 20,000 levels is refused unread", `b: ${"[".repeat(20_000)}${"]".repeat(20_000)}`, "TooLongError"],
  ["of 1,800 lists within each other is refused unread", `${"- ".repeat(1800)}b`, "TooLongError"],
  ["of 300 names within each other is refused unread", `${"? ".repeat(300)}b`, "TooLongError"],
  ["of 300 names within each other and a mistake is, too", `${"? ".repeat(300)}b\n"`, "TooLongError"],
  [
    "of 100 names within each other by references is refused",
    `- &b0 {}\n${Array.from({ length: 100 }, (_, index) => `- &b${index + 1} {? {b: *b${index}}}\n`).join("")}`,
    "TooLongError",
  ],
  ["with forgotten quotes is read", "a: {{{tea}}}", undefined],
  ["with a text of 20,000 brackets is read", `a: "${"[".repeat(20_000)}"`, undefined],
  ["with a text of millions of letters is read", `a: ${"tea, cups: ".repeat(300_000)}.`, undefined],
])("a file %s", (_, text, refusal) => {
  // The three files that are to be read hold "a: " and become folded block texts here, in which
  // brackets, colons and quotes are mere letters. The refused ones don't hold it and go in as they
  // stand.
  expect(parseYaml(text.replace("a: ", "a: >-\n  ")).errors[0]?.constructor.name).toBe(refusal);
});

test("what references stand for is written out by and by", () => {
  const text = `- &a [${"1,".repeat(900)}]\n${"- *a\n".repeat(100)}`;
  // The text has only some 2,300 letters, for which `checkLength` makes no stops, but its
  // references stand for 100 times 900 numbers.
  expect([...parseInSteps(text)].length).toBeGreaterThan(10);
});

test("a text of endless lines takes no more room than it needs, and comes back", () => {
  const document = parseYaml("nodes:\n  - inputs_from:\n      - value: one # word\n");
  const place = ["nodes", 0, "inputs_from", 0, "value"];
  // With 30,000 lines this is above `mostLines`, so `newValue` writes it as JSON in one line. Each
  // 13 letters become 17, as two quotes, the tab and the line end get a backslash: about 1.3 times
  // the length, below the 1.5 allowed.
  const lines = 'it\'s "tea"\u2028\t\n'.repeat(30_000);
  // `true` makes `getIn` answer the scalar itself instead of its value, which `setScalar` needs to
  // change it in place.
  setScalar(document.getIn(place, true) as Scalar, lines);
  const written = writeYaml(document);
  expect(written.length).toBeLessThan(lines.length * 1.5);
  expect(parseYaml(written).getIn(place)).toBe(lines);
  expect(writeYaml(parseYaml(written))).toBe(written);
});
