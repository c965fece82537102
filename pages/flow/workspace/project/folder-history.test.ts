/*
 * Checks what a FolderHistory carries from one join to the next: removed blocks, the places of
 * their nodes, and renames. The helpers build small projects with one package manifest and at most
 * one block, which has a manifest and a layout. Two of the tests join twice with the same history,
 * because the second join needs what the first has noted about a removal. The last one notes its
 * renames before a single join.
 */
import { expect, test } from "vitest";
import { workspacePath } from "#/pages/client/workspace-paths";
import { FolderHistory } from "./folder-history";
import type { Texts } from "./join/join-files";

const folderOf = (name: string) => workspacePath("subflows", name);
const manifestOf = (name: string) => `${folderOf(name)}/subflow.zv.yaml`;
const layoutOf = (name: string) => `${folderOf(name)}/.subflow.ui.zv.json`;

const rest = { [workspacePath("package.zv.yaml")]: "name: tea\n" };
const without: Texts = new Map(Object.entries(rest));

const withBlock = (name: string, manifest: string, layout = "{}"): Texts =>
  new Map(Object.entries({ ...rest, [manifestOf(name)]: manifest, [layoutOf(name)]: layout }));
const blockOf = (title: string, ...nodes: string[]) =>
  `title: ${title}\nnodes:\n${nodes.map((node) => `  - node_id: ${node}\n`).join("")}`;
const stirAt = (x: number) => JSON.stringify({ nodes: { stir: { rfNode: { position: { x, y: 77 } } } } });

// Each row has the name under which the block comes back, the x in its layout then, and the x
// expected. The node stood at 10 before others moved it to 340. Coming back at 10 it is unchanged,
// so 340 wins; 700 is a change of its own and stays.
test.each([
  ["pot", 10, 340],
  ["kettle", 10, 340],
  // Somebody has placed it anew since.
  ["pot", 700, 700],
])("a removed block that comes back as %s has its nodes where others had put them", (name, x, expected) => {
  const folders = new FolderHistory();
  const [base, moved] = [10, 340].map((place) => withBlock("pot", blockOf("Pot", "stir"), stirAt(place)));
  // The removal wins over the move, but the history keeps the layout with 340 for later.
  const removed = folders.join({ base: base!, ours: without, theirs: moved!, prefer: "ours" });
  expect(removed.files).toEqual(without);

  const theirs = withBlock(name, blockOf("Large pot", "stir"), stirAt(x));
  const { files } = folders.join({ base: without, ours: without, theirs, prefer: "ours" });
  // Only the layout is taken from the history; the new title stays.
  expect(files.get(manifestOf(name))).toBe(theirs.get(manifestOf(name)));
  expect(JSON.parse(files.get(layoutOf(name))!)).toEqual(JSON.parse(stirAt(expected)));
});

test("two who have edited a removed block bring one back", () => {
  const folders = new FolderHistory();
  const base = withBlock("pot", blockOf("Pot", "+value#1", "fill"));
  const ours = withBlock("pot", blockOf("Large pot", "+value#1", "fill"));
  const { files } = folders.join({ base, ours, theirs: without, prefer: "ours" });
  expect(files).toEqual(ours);

  const theirs = withBlock("pot", blockOf("Pot", "+value#1", "empty"));
  // The base lacks the block, so the history adds its text from before the removal. Against that,
  // one side has changed only the title and the other only a node, and both changes fit together.
  const joined = folders.join({ base: without, ours: files, theirs, prefer: "ours" });
  expect(joined.files).toEqual(withBlock("pot", blockOf("Large pot", "+value#1", "empty")));
});

test("what others change in a renamed block goes there, whatever it looks like by then", () => {
  const folders = new FolderHistory();
  folders.rename(folderOf("pot"), folderOf("can"));
  // The first rename is carried on, so that "pot" now leads straight to "kettle".
  folders.rename(folderOf("can"), folderOf("kettle"));
  const { files } = folders.join({
    base: withBlock("pot", blockOf("Pot", "stir")),
    ours: withBlock("kettle", blockOf("Kettle", "boil")),
    theirs: withBlock("pot", blockOf("Pot", "stir", "pour")),
    prefer: "ours",
  });
  expect(files).toEqual(withBlock("kettle", blockOf("Kettle", "boil", "pour")));
});
