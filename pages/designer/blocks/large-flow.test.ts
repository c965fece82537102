/*
 * Guards the designer against work that grows with the size of a flow. The first test follows the
 * cells of 200 nodes and their edges and checks which of them a single change tells. The others
 * run one heavy action on large generated data and compare the time that countWork reports with a
 * limit.
 */
import { afterEach, expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import type { Dispose } from "#/base/lifetime";
import { sleep } from "#/base/sleep";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { removeEdges } from "#/pages/designer/core/edits/connect";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { connect } from "#/pages/flow/model/links";
import { planSubflowConversion } from "#/pages/flow/model/package/subflow-conversion";
import { createDesignerSections } from "./designer-sections";

let close: (() => unknown)[] = [];
afterEach(async () => {
  for (const end of close.toReversed()) await end();
  close = [];
});

test("in a large flow each change reaches what it concerns, and nothing else", async () => {
  // A chain: n1 takes tea from n0, n2 from n1 and so on. As n0 has no source, 200 nodes make 199
  // edges.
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
  // Listeners only note the name, so a node or edge that is told several times counts once.
  const follow = (name: string, cell: { subscribe(listener: () => void): Dispose }) =>
    stops.push(cell.subscribe(() => told.add(name)));
  for (const [id, node] of designer.nodes.$.peek()) {
    // Sections are opened for all nodes, so that their cells are at work too and a needless update
    // would show.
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
  // Run from last to first: the listeners stop, then the designer goes, then the project.
  close = [opened.project.close, () => designer.dispose(), () => stops.forEach((stop) => stop())];

  // Clears the names first and reads them right after the change, so it sees what is told
  // synchronously and nothing from earlier steps.
  const toldBy = (change: () => void) => {
    told.clear();
    change();
    return [...told].toSorted();
  };
  // Outside toldBy, so whatever this tells is cleared before the first check.
  designer.runStatus$.set("running");
  const node = designer.nodes.peek("n7")!;
  expect(toldBy(() => node.ui.position$.set({ x: 1, y: 1 }))).toEqual(["n7"]);
  expect(toldBy(() => node.run.start("job"))).toEqual(["n7"]);
  // Selecting a node also concerns the edges that touch it, here the one from n6 and the one to
  // n8.
  expect(toldBy(() => node.selected$.set(true))).toEqual([
    "n7",
    "node(n6:tea) → node(n7:leaf)",
    "node(n7:tea) → node(n8:leaf)",
  ]);
  // n7 gets a second source for leaf. None of the followed cells has to change for that, not even
  // those of n7 and n100.
  const { manifest } = designer.flow;
  expect(
    toldBy(() =>
      connect(manifest, { nodeId: "n7", handle: "leaf" }, { node_id: "n100", output_handle: "tea" }),
    ),
  ).toEqual([]);
  // The 199 edges of the chain and the new one, which proves that the change was made although
  // nobody was told.
  expect(designer.edges.size).toBe(200);
});

/**
 * With 1500 handles on each side, work that compares all with all takes 2.25 million steps, which
 * the limit is there to catch.
 */
const many = Array.from({ length: 1500 }, (_, index) => index);
const handles = many.map((index) => `{handle: h${index}}`).join(", ");
const links = many.map((index) => `{handle: h${index}, from_node: [{node_id: a, output_handle: h${index}}]}`);
/**
 * Step b takes each of its 1500 inputs from the output of the same name of a, which makes 1500
 * edges.
 */
const linkedSteps = [
  "{node_id: a, task: self::brew}",
  `{node_id: b, task: self::brew, inputs_from: [${links.join(", ")}]}`,
];

/**
 * A list of 20,000 numbers, and for each index an override that says number, so no item is at odds
 * with its type.
 */
const items = Array.from({ length: 20_000 }, (_, index) => index);
const types = items.map((index) => `{path: ${index}, schema: {type: number}}`).join(", ");
/**
 * Step n0 names the files f0 to f9 and n1 names f1 to f10, so 300 steps hold 3000 values but only
 * 309 different files.
 */
const files = many.map((index) => `{handle: f${index}, json_schema: {ui:widget: file}, value: /f${index}}`);

/**
 * The steps become the nodes of the flow main; act is the part whose work is measured.
 */
type Work = readonly [steps: readonly string[], act: (designer: DesignerStore) => unknown];

const work: Record<string, Work> = {
  "find the links from thousands of steps with the same large block": [
    many.map((index) => `{node_id: n${index}, task: self::brew}`),
    ({ flow }) => flow.nodes.$.peek().forEach(({ $ }) => $.connectedOutputHandles.peek()),
  ],
  "cut thousands of links": [
    linkedSteps,
    (designer) => {
      // The connections are copied into an array first, as the edges change while they are
      // removed.
      removeEdges(
        designer,
        [...designer.edges.$.peek().values()].map(({ connection }) => connection),
      );
      expect(designer.edges.size).toBe(0);
    },
  ],
  "make a block of a step with thousands of links": [
    linkedSteps,
    ({ flow }) => {
      const id = planSubflowConversion(flow, ["b"]).replaceNodes("self::new");
      // The node that replaces b must keep all its links, so the speed isn't won by losing some.
      expect(flow.manifest.nodes.peek(id)!.toJSON().inputs_from).toHaveLength(many.length);
    },
  ],
  "look for the files that hundreds of steps name": [
    many
      .slice(0, 300)
      .map((index) => `{node_id: n${index}, values: [${files.slice(index, index + 10).join()}]}`),
    async ({ nodes }) => {
      for (const node of nodes.values()) {
        node.openSections();
        // A subscription keeps hasError$ at work; close gets its end, so that afterEach stops it.
        close.push(node.hasError$.subscribe(() => {}));
      }
      // Gives work that was put off a turn before the time is read.
      await sleep(0);
    },
  ],
  "compare a long list with the types that its items have": [
    [
      `{node_id: a, task: self::brew, inputs_from: [{handle: h0, value: [${items.join()}], schema_overrides: [${types}]}]}`,
    ],
    ({ nodes }) => {
      const row = nodes.peek("a")!.findSection<HandleSectionStore>("inputs")!.row("h0")!;
      expect(row.widget.warning$.peek()).toBeUndefined();
    },
  ],
};

test.each(Object.entries(work))("it takes no time to %s", async (_, [steps, act]) => {
  const { open, project } = await openTestDesigners(
    {
      "tasks/brew/task.zv.yaml": `inputs_def: [${handles}]\noutputs_def: [${handles}]`,
      "flows/main/flow.zv.yaml": `nodes: [${steps.join(", ")}]`,
    },
    { createSections: createDesignerSections },
  );
  const designer = open();
  // Set before act runs, because one of the cases adds its subscriptions to this list.
  close = [project.close, () => designer.dispose()];
  // Counting starts after the project and the designer are open, so loading the large files isn't
  // part of the result.
  const workedMs = countWork();
  await act(designer);
  expect(workedMs()).toBeLessThan(1200);
});
