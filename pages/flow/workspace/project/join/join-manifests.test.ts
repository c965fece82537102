/*
 * Checks that manifests and layouts are joined field by field and node by node, with ours staying
 * on a conflict or when theirs can't be read. Results are parsed before they are compared, so
 * formatting doesn't matter except where a test looks at the text itself.
 */
import { expect, test } from "vitest";
import { parse } from "yaml";
import { joinJson, joinManifests } from "./join-manifests";

const former = `# Ours
title: Tea
nodes: [{ node_id: a, title: A }, { node_id: b, title: B }]
`;
const change = (from: string, to: string) => former.replace(from, to);

test.each([
  ["another node each", change("B }", "B2 }"), change("]", ", { node_id: c }]"), { b: "B2", c: undefined }],
  [
    "fields of one node",
    change("title: A", "title: A2"),
    change("node_id: a,", "node_id: a, icon: x,"),
    { a: "A2" },
  ],
  ["the same field", change("title: A", "title: Ours"), change("title: A", "title: Theirs"), { a: "Ours" }],
  [
    "one removes what the other leaves",
    change(", { node_id: b, title: B }", ""),
    change("Tea", "Coffee"),
    {},
  ],
  ["theirs can't be read", change("title: A", "title: Ours"), "nodes: [", { a: "Ours" }],
])("both change a manifest: %s", (_, ours, theirs, expected) => {
  const text = joinManifests(former, ours, theirs);
  const { nodes } = parse(text) as { nodes: { node_id: string; title?: string }[] };
  const titles = Object.fromEntries(nodes.map(({ node_id, title }) => [node_id, title]));
  // Each case lists only titles that differ from these. Where ours has removed b, and theirs left
  // it as it was, b must stay away.
  const kept = ours.includes("node_id: b") ? { a: "A", b: "B" } : { a: "A" };
  expect(titles).toEqual({ ...kept, ...expected });
  // The comment survives because the join edits the parsed document of ours instead of writing
  // plain data anew.
  expect(text).toContain("# Ours");
});

test("a layout keeps what two have changed in it, and the page's text where the other can't be read", () => {
  const layout = (a: number, b: number, comment: string) =>
    JSON.stringify({ nodes: { a: { x: a }, b: { x: b } }, commentNodes: { c: { content: comment } } });
  const joined = joinJson(layout(0, 0, "Tea"), layout(1, 0, "Tea"), layout(0, 2, "Coffee"));
  expect(JSON.parse(joined)).toEqual(JSON.parse(layout(1, 2, "Coffee")));
  // Compared as text: ours must come back exactly as it was written.
  expect(joinJson(layout(0, 0, ""), layout(1, 0, ""), "{")).toBe(layout(1, 0, ""));
});
