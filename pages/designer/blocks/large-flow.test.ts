import { afterEach, expect, test } from "vitest";
import type { Dispose } from "#/base/lifetime";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { connect } from "#/pages/flow/model/links";
import { createDesignerSections } from "./designer-sections";

let close: (() => unknown)[] = [];
afterEach(async () => {
  for (const end of close.toReversed()) await end();
  close = [];
});

test("in a large flow each change reaches what it concerns, and nothing else", async () => {
  const nodes = Array.from({ length: 200 }, (_, index) => {
    const source = index > 0 ? `[{node_id: n${index - 1}, output_handle: tea}]` : "[]";
    return `  - {node_id: n${index}, task: self::brew, inputs_from: [{handle: leaf, from_node: ${source}}]}`;
  });
  const opened = await openTestDesigners(
    {
      "tasks/brew/task.zv.yaml": "inputs_def: [{handle: leaf}]\noutputs_def: [{handle: tea}]",
      "flows/main/flow.zv.yaml": `nodes:\n${nodes.join("\n")}`,
    },
    { createSections: createDesignerSections },
  );
  const designer = opened.open();
  const told = new Set<string>();
  const stops: Dispose[] = [];
  const follow = (name: string, cell: { subscribe(listener: () => void): Dispose }) =>
    stops.push(cell.subscribe(() => told.add(name)));
  for (const [id, node] of designer.nodes.$.peek()) {
    node.openSections();
    const { ui, run, sections$, hasError$, selected$, meta } = node;
    for (const cell of [
      ui.uiData$,
      run.status$,
      run.progress$,
      sections$,
      hasError$,
      selected$,
      meta.$.title,
    ]) {
      follow(id, cell);
    }
  }
  for (const [id, { $ }] of designer.edges.$.peek()) {
    for (const cell of [$.sourceKind, $.isMuted, $.nodeSelected]) follow(id, cell);
  }
  close = [opened.project.close, () => designer.dispose(), () => stops.forEach((stop) => stop())];

  const toldBy = (change: () => void) => {
    told.clear();
    change();
    return [...told].toSorted();
  };
  designer.runStatus$.set("running");
  const node = designer.nodes.peek("n7")!;
  expect(toldBy(() => node.ui.position$.set({ x: 1, y: 1 }))).toEqual(["n7"]);
  expect(toldBy(() => node.run.start("job"))).toEqual(["n7"]);
  expect(toldBy(() => node.selected$.set(true))).toEqual([
    "n7",
    "node(n6:tea) → node(n7:leaf)",
    "node(n7:tea) → node(n8:leaf)",
  ]);
  const { manifest } = designer.flow;
  expect(
    toldBy(() =>
      connect(manifest, { nodeId: "n7", handle: "leaf" }, { node_id: "n100", output_handle: "tea" }),
    ),
  ).toEqual([]);
  expect(designer.edges.size).toBe(200);
});
