/*
 * Lets two sides edit copies of the same project at random, joins them, and checks that the join
 * keeps the work of both. The texts pass through edit to become a base and two sides, through
 * joinFiles to become one project, and through look to become nodes and dead links that can be
 * compared. Further checks cover joining a side with itself and swapping the sides.
 */
import { expect, test } from "vitest";
import { seededRandom } from "#/base/seeded-random";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { joinFiles, type Texts } from "#/pages/flow/workspace/project/join/join-files";
import { ProjectNames } from "#/pages/flow/workspace/project/join/project-names";
import { ProjectReader } from "#/pages/flow/workspace/project/join/project-reader";
import { createDesignerSections } from "./designer-sections";
import { type Random, randomEdits } from "./test-edits";

/** As many as one likes: SEEDS=1000 npx vitest run --project unit pages/designer/blocks/random-joins */
const seeds = Number(process.env.SEEDS ?? 60);
const root = "/app/workspace/";
const potPath = `${root}subflows/pot/subflow.zv.yaml`;

const files = new Map([
  [`${root}package.zv.yaml`, "name: tea"],
  [
    `${root}tasks/brew/task.zv.yaml`,
    `inputs_def: [{handle: leaf}, {group: More}, {handle: cup, json_schema: {type: string}}]
outputs_def: [{handle: tea}]
additional_inputs: true
additional_outputs: true`,
  ],
  [
    potPath,
    `inputs_def: [{handle: water}]
outputs_def: [{handle: out}]
nodes: [{node_id: a, task: self::brew}, {node_id: b, task: self::brew}]`,
  ],
]);

async function open(texts: Texts) {
  // Test projects are opened with paths relative to the root, but joined with full ones, so the
  // root is cut off here and is back on the paths that edit returns.
  const own = Array.from(texts, ([path, text]) => [path.slice(root.length), text] as const);
  const opened = await openTestDesigners(Object.fromEntries(own), { createSections: createDesignerSections });
  return { ...opened, pot: opened.packageMeta.subflowBlocks.byName.peek("pot")! };
}

async function edit(texts: Texts, random: Random, count: number): Promise<Texts> {
  const { project, pot, open: openDesigner } = await open(texts);
  const designer = openDesigner(pot);
  for (let left = count; left > 0; left--) await randomEdits[random(randomEdits.length)]!(designer, random);
  // The texts are read before the project closes; they are all that is passed on.
  const edited = new Map(project.project.paths().map((path) => [path, project.project.read(path)!]));
  designer.dispose();
  await project.close();
  return edited;
}

/** The nodes as they are written, and the links among them that lead nowhere. */
async function look(texts: Texts) {
  const { project, pot } = await open(texts);
  // A join that leaves a manifest that can't be read fails here, before its nodes are compared.
  expect(pot.manifest.error$.peek()).toBeUndefined();
  const nodes = [...pot.nodes.$.peek().values()];
  const dead = nodes.flatMap(({ nodeId, manifest, $ }) => {
    // Without an argument this lists the links as written, in the form "a.tea to b.leaf".
    const sources = (links = manifest.$.inputs_from.peek()) =>
      (links ?? []).flatMap(({ handle, from_node }) =>
        (from_node ?? []).map((source) => `${source.node_id}.${source.output_handle} to ${nodeId}.${handle}`),
      );
    // The empty list matters: passing undefined would bring in the default, the written links, and
    // then no link could ever look dead.
    const live = sources($.handleInputsFrom.peek() ?? []);
    return sources().filter((link) => !live.includes(link));
  });
  const own = nodes.map(({ nodeId, manifest }) => {
    // Links and scripts are left out, as a join may rightly change them in a node that nobody else
    // touched; the dead links are checked apart from this.
    const { inputs_from: _links, task: _script, ...data } = manifest.toJSON();
    return [nodeId, JSON.stringify(data)] as const;
  });
  await project.close();
  return { nodes: new Map(own), dead };
}

test.each(Array.from({ length: seeds }, (_, seed) => seed))(
  "what two have edited at random (%i) is all in the project that joins them",
  async (seed) => {
    const next = seededRandom(seed);
    const random: Random = (below) => Math.floor(next() * below);
    // Thirty edits give both sides a varied common start. Each side then makes one to six more,
    // and as both draw from the same sequence, their edits differ.
    const base = await edit(files, random, 30);
    const ours = await edit(base, random, 1 + random(6));
    const theirs = await edit(base, random, 1 + random(6));
    const joined = joinFiles({ base, ours, theirs, prefer: "ours" });
    // When both sides are the same, the result must be that side, whichever is preferred.
    expect(joinFiles({ base, ours, theirs: ours, prefer: "theirs" }).files).toEqual(ours);

    // Copies, because settle works on these maps and the plain texts are needed again for the
    // turned join.
    const sides = { base: new Map(base), ours: new Map(ours), theirs: new Map(theirs) };
    new ProjectNames(sides, "ours", new ProjectReader()).settle();
    const [former, own, other] = await Promise.all([sides.base, sides.ours, sides.theirs].map(look));
    const result = await look(joined.files);
    // Links that were dead in the base or on either side aren't the join's doing; just new ones
    // count.
    const deadBefore = [former!, own!, other!].flatMap(({ dead }) => dead);
    expect(result.dead.filter((link) => !deadBefore.includes(link))).toEqual([]);
    for (const [side, rest] of [
      [own!, other!],
      [other!, own!],
    ] as const) {
      for (const [id, data] of side.nodes) {
        // A node that one side has added is missing from both the other side and the base, so
        // undefined equals undefined and it must be in the result too. If the other side changed
        // or deleted the node, it isn't compared.
        const isUntouched = rest.nodes.get(id) === former!.nodes.get(id);
        if (isUntouched) expect(result.nodes.get(id)).toBe(data);
      }
    }

    // Swaps the sides and the preference together, so the same person still wins.
    const turned = joinFiles({ base, ours: theirs, theirs: ours, prefer: "theirs" });
    const hasNewNames = [joined, turned].some(({ renamed, moved }) => renamed.length + moved.length > 0);
    // Where something was renamed or moved, the outcome may depend on which side came first, so
    // the two are compared only without new names.
    if (!hasNewNames) expect(turned.files).toEqual(joined.files);
  },
);
