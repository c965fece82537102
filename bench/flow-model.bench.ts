/*
 * Times two things on a generated flow of chained nodes: opening its package against parsing the
 * same text as bare YAML, and connecting two nodes in a large flow against doing so in a small
 * one. The opening and the generator also serve the benchmark of the designer, so a change to
 * either moves its numbers too. Opened packages and subscriptions gather in one list, which is
 * disposed once both rows are done.
 */
import { parseDocument } from "yaml";
import { cell } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { ReactiveMap } from "#/base/reactive-map";
import { connect } from "#/pages/flow/model/links";
import { PackageMeta } from "#/pages/flow/model/package/package-meta";
import type { BenchRow } from "./bench-row";
import { compare } from "./compare";

const flowPath = "/app/flows/main/flow.zv.yaml";
const taskPath = "/app/tasks/sum/task.zv.yaml";
const task = "inputs_def: [{handle: a}, {handle: b}]\noutputs_def: [{handle: out}]\n";
const noFiles = {
  readFile: () => Promise.resolve(undefined),
  listManifests: () => Promise.resolve([]),
  readLayouts: () => Promise.resolve([]),
};

/** What a large flow costs beside the bare parser, and an edit in it beside the same edit in a small one. */
export async function run(): Promise<BenchRow[]> {
  const text = flowOf(1000);
  const opened: Disposable[] = [];
  const rows = [
    compare(
      "open a package of 1,000 nodes",
      () => () => opened.push(openFlow(text).packageMeta),
      () => () => parseDocument(text),
      { rounds: 21, bar: 2 },
    ),
    compare(
      "edit one of 1,000 nodes, until its text is ready",
      () => editOf(1000, opened),
      () => {
        // Writing out a text takes longer the longer it is, however small the edit. The baseline
        // therefore edits 50 nodes and also writes a document of 1,000, so that the row shows what
        // the edit itself adds in a large flow.
        const edit = editOf(50, opened);
        const large = parseDocument(text);
        return () => {
          edit();
          large.toString({ lineWidth: 0 });
        };
      },
      { rounds: 21, bar: 1.5 },
    ),
  ];
  for (const item of opened) item.dispose();
  return rows;
}

/** Every node adds up the results of the two before it. */
export function flowOf(count: number): string {
  const nodes = Array.from({ length: count }, (_, index) => {
    // The first nodes have fewer sources: node 0 has none and takes the value 0 for both inputs,
    // node 1 takes a from sum#0 and the value 1 for b, and node 5 takes a from sum#4 and b from
    // sum#3.
    const sources = [index - 1, index - 2].filter((source) => source >= 0);
    const links = ["a", "b"].map((handle, side) =>
      sources[side] === undefined
        ? `      - handle: ${handle}\n        value: ${index}\n`
        : `      - handle: ${handle}\n        from_node:\n          - node_id: sum#${sources[side]}\n            output_handle: out\n`,
    );
    return `  - node_id: sum#${index}\n    title: Sum ${index}\n    task: self::sum\n    inputs_from:\n${links.join("")}`;
  });
  return `title: Large\nnodes:\n${nodes.join("")}`;
}

/** Reads all that a designer shows of the nodes. */
export function openFlow(text: string) {
  const packageMeta = new PackageMeta(
    { path: "/app/package.zv.yaml", text: "name: large\n", packageName: "self" },
    { files: noFiles, language$: cell("en"), packagesById: new ReactiveMap() },
  );
  packageMeta.taskBlocks.add(taskPath, task);
  const flow = packageMeta.flows.add(flowPath, text);
  // Reading each field puts the work of a value that is computed on demand into the opening.
  for (const { $ } of flow.nodes.$.peek().values()) for (const field$ of Object.values($)) field$.peek();
  return { packageMeta, flow };
}

/** Connects two nodes while somebody looks at all of them. */
function editOf(count: number, opened: Disposable[]): () => void {
  // This part runs in the untimed preparation. Each round gets a flow of its own, so the edit
  // never meets a link that an earlier round has made.
  const { packageMeta, flow } = openFlow(flowOf(count));
  for (const { $ } of flow.nodes.$.peek().values()) {
    for (const field$ of Object.values($)) {
      const stop = field$.subscribe(() => {});
      opened.push({ dispose: stop });
    }
  }
  opened.push(packageMeta);
  return () => {
    // The count must be above 9 for both nodes to exist. In the generated text, input a of sum#9
    // comes from sum#8.
    connect(flow.manifest, { nodeId: "sum#9", handle: "a" }, { node_id: "sum#3", output_handle: "out" });
    flow.manifest.takeText();
  };
}
