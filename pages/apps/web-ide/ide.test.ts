/*
 * Leads an Ide through four manifests and checks former$ while entries of its trail are closed,
 * renamed and moved.
 */
import { expect, test } from "vitest";
import { BlockRuns } from "./block-run";
import { Ide } from "./ide";

const pathOf = (name: string) => `/app/workspace/subflows/${name}/subflow.zv.yaml`;

test("the way back leads through what people have come from, whatever it is called by now, and not in circles", async () => {
  const runs = new BlockRuns();
  const ide = new Ide("project", runs);
  const former = () => ide.former$.value;
  // Leaves the trail a, b, gone, with c in focus.
  for (const name of ["a", "b", "gone", "c"]) await ide.openResource(pathOf(name));
  ide.closeResource(pathOf("gone"));
  expect(former()).toBe(pathOf("b"));
  await ide.replaceWorkspaceEditorUri(pathOf("b"), pathOf("renamed"));
  ide.follow([{ from: "/app/workspace/subflows/a", to: "/app/workspace/subflows/moved" }]);
  await ide.replaceWorkspaceEditorUri(pathOf("c"), pathOf("d"));
  expect(former()).toBe(pathOf("renamed"));
  // Going back cuts the trail at the entry reached: moved, renamed becomes moved, and the next
  // step back empties it.
  await ide.openResource(former()!);
  expect(former()).toBe(pathOf("moved"));
  await ide.openResource(former()!);
  expect(former()).toBeUndefined();
  runs.dispose();
});
