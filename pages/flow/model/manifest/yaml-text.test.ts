/*
 * Holds parseYaml and writeYaml to exact text. Each sample is parsed and written back with no edit
 * between, so a lost quote, comment, blank line or line ending fails the comparison. The later
 * tests cover the two cases where the output may differ from the source: inline collections, and
 * nodes put into another document.
 */
import { expect, test } from "vitest";
import type { Document, Node, YAMLMap, YAMLSeq } from "yaml";
import { parseYaml, writeYaml } from "./yaml-text";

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
  "comments only": `# nothing here yet\n`,
  "an empty file": "",
};

test.each(Object.entries(files))("a file with %s comes out as it was read", (_, text) => {
  expect(writeYaml(parseYaml(text))).toBe(text);
});

test("inline lists and maps become blocks, and then stay", () => {
  // The dash at the margin below "nodes:" makes the nested list unindented as well. Only an empty
  // collection stays inline, hence "none: []", and 'two' keeps its quotes because scalars are
  // copied from their source.
  const blocks = writeYaml(parseYaml("nodes:\n- {node_id: a, value: [1, 'two'], none: []}\n"));
  expect(blocks).toBe("nodes:\n- node_id: a\n  value:\n  - 1\n  - 'two'\n  none: []\n");
  expect(writeYaml(parseYaml(blocks))).toBe(blocks);
});

test("nodes come out in another document as they stood in their own, moved or cloned", () => {
  const former = files["quotes, numbers, comments and folded texts"];
  const [from, to] = [parseYaml(former), parseYaml("a: 1\nnodes:\n- node_id: x\n")] as Document<YAMLMap>[];
  // Of the ten pairs this takes the eight from "icon" to "literal", leaving out "title" and
  // "nodes". They are moved as they are, while the node below is cloned, so both ways must carry
  // the source text along.
  to!.contents!.items.push(...from!.contents!.items.slice(1, 9));
  (to!.get("nodes") as YAMLSeq<Node>).items.push((from!.getIn(["nodes", 0]) as Node).clone() as Node);
  const part = (start: string, end: string) => former.slice(former.indexOf(start), former.indexOf(end));
  const expected = `a: 1\nnodes:\n- node_id: x\n${part("  - node_id: a", "\n  # between")}${part("icon", "\nnodes:")}`;
  // The target has its own indentation, so leading spaces are left out of the comparison; quotes,
  // comments and line breaks still count.
  const unindented = (text: string) => text.replaceAll(/^ +/gm, "");
  expect(unindented(writeYaml(to!))).toBe(unindented(expected));
});
