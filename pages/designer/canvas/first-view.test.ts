/*
 * Opens a subflow from its manifest text and checks the zoom with which firstView lets it begin;
 * undefined stands for no view of its own, when the flow is to be seen as a whole.
 */
import { expect, test } from "vitest";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { firstView } from "./first-view";

test.each([
  ["is empty shows from near", "nodes: []", "flow", 1],
  ["has nodes shows as a whole", "nodes: [{node_id: a, values: []}]", "flow", undefined],
  ["is looked at as a block shows that as a whole", "nodes: []", "block", undefined],
] as const)("a new subflow that %s", async (_case, text, mode, zoom) => {
  const { open, packageMeta, project } = await openTestDesigners({ "subflows/new/subflow.zv.yaml": text });
  const designer = open(packageMeta.subflowBlocks.byName.peek("new")!);
  // Must come before firstView, which peeks at the mode just once.
  designer.view.viewMode$.set(mode);
  const view = firstView(designer);
  designer.dispose();
  await project.close();
  expect(view?.zoom).toBe(zoom);
});
