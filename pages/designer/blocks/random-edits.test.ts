/*
 * Makes random edits in a designer, then opens a second designer on the files they left and
 * compares the two. A difference means that an edit changed what is shown without writing it, or
 * the other way round. The seed decides every choice, so a failing number can be run again with
 * the same edits.
 */
import { expect, test } from "vitest";
import { seededRandom } from "#/base/seeded-random";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { createDesignerSections } from "./designer-sections";
import { type Random, randomEdits } from "./test-edits";

/** As many as one likes: SEEDS=1000 npx vitest run --project unit pages/designer/blocks/random */
const seeds = Number(process.env.SEEDS ?? 20);
const editsPerSeed = 100;

const files = {
  "package.zv.yaml": "name: tea",
  "tasks/brew/task.zv.yaml": `inputs_def: [{handle: leaf}, {group: More}, {handle: cup, json_schema: {type: string}}]
outputs_def: [{handle: tea}]
additional_inputs: true
additional_outputs: true`,
  "subflows/pot/subflow.zv.yaml": `inputs_def: [{handle: water}]
outputs_def: [{handle: out}]
nodes: [{node_id: a, task: self::brew}, {node_id: b, task: self::brew}]`,
};

/**
 * Reduces a designer to plain data, since the stores of two designers can't be compared
 * themselves. Edges are sorted because their order carries no meaning here; nodes, comments and
 * rows keep theirs, so a changed order counts as a difference.
 */
function snapshot(designer: DesignerStore): unknown {
  const cardsOf = (node: Pick<NodeStore, "openSections" | "sections$" | "ui">) => {
    // Sections have to be opened before they are read, in both designers alike.
    node.openSections();
    const sections = node.sections$
      .peek()
      .map((section) =>
        section instanceof HandleSectionStore
          ? [
              section.type,
              ...section.$.handles.peek().map((row) => (typeof row === "string" ? `<${row}>` : row.name)),
            ]
          : section.type,
      );
    return { position: node.ui.position$.peek(), width: node.ui.contentWidth$.peek(), sections };
  };
  const all = [...designer.nodes.$.peek()].map(([id, node]) => [id, node.meta.$.title.peek(), cardsOf(node)]);
  return {
    nodes: all,
    ends: [...designer.ends.values()].map(cardsOf),
    edges: [...designer.edges.$.peek().keys()].toSorted(),
    comments: [...designer.comments.$.peek()].map(([id, { ui }]) => [id, ui.uiData$.peek()]),
  };
}

const services = { createSections: createDesignerSections };

test.each(Array.from({ length: seeds }, (_, seed) => seed))(
  "after random edits (%i) a designer is what its files say",
  async (seed) => {
    const next = seededRandom(seed);
    // Gives a whole number from 0 to below - 1, fit for use as an index.
    const random: Random = (below) => Math.floor(next() * below);
    const edited = await openTestDesigners(files, services);
    const designer = edited.open(edited.packageMeta.subflowBlocks.byName.peek("pot"));
    // One at a time: an edit may be asynchronous, and the next must find its result.
    for (let count = 0; count < editsPerSeed; count++)
      await randomEdits[random(randomEdits.length)]!(designer, random);

    const { project } = edited.project;
    // Takes the workspace root off, as the test project expects paths relative to it.
    const texts = project.paths().map((path) => [path.replace("/app/workspace/", ""), project.read(path)!]);
    const fresh = await openTestDesigners(Object.fromEntries(texts) as Record<string, string>, services);
    const reopened = fresh.open(fresh.packageMeta.subflowBlocks.byName.peek("pot"));
    expect(snapshot(reopened)).toEqual(snapshot(designer));

    // Designers go first, then the projects that they read from.
    for (const opened of [reopened, designer]) opened.dispose();
    await Promise.all([fresh.project.close(), edited.project.close()]);
  },
);
