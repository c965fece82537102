import { expect, test } from "vitest";
import { parse } from "yaml";
import { joinFiles } from "./join-files";

const flow = "/app/workspace/flows/tea/flow.zv.yaml";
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
  const joined = joinFiles({
    base: new Map([[flow, former]]),
    ours: new Map([[flow, ours]]),
    theirs: new Map([[flow, theirs]]),
    prefer: "ours",
  });
  const text = joined.files.get(flow)!;
  const { nodes } = parse(text) as { nodes: { node_id: string; title?: string }[] };
  const titles = Object.fromEntries(nodes.map(({ node_id, title }) => [node_id, title]));
  const kept = ours.includes("node_id: b") ? { a: "A", b: "B" } : { a: "A" };
  expect(titles).toEqual({ ...kept, ...expected });
  expect(text).toContain("# Ours");
});
