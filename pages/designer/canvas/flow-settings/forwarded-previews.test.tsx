/*
 * Guards two properties of ForwardedPreviews with a long list: repeated ids give one row, and a
 * long list is drawn in part. It renders the component for real, on the designer of a subflow
 * built from text.
 */
import { screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { DesignerContext } from "../designer-context";
import { ForwardedPreviews } from "./forwarded-previews";

afterEach(leaveUser);

test("of hundreds of previews that a subflow forwards, each is there once and the first are drawn", async () => {
  // The manifest names these 300 ids twice, 600 entries in all.
  const ids = Array.from({ length: 300 }, (_, index) => `leaf${index}`);
  const nodes = ids.map((id) => `{node_id: ${id}, values: []}`).join();
  const { project, packageMeta, open } = await openTestDesigners({
    "subflows/brew/subflow.zv.yaml": `forward_previews: [${[ids, ids].join()}]\nnodes: [${nodes}]`,
  });
  const flow = packageMeta.subflowBlocks.byName.peek("brew")!;
  const designer = open(flow);
  const { unmount } = await renderForUser(
    <DesignerContext value={designer}>
      <ForwardedPreviews flow={flow} />
    </DesignerContext>,
  );
  const drawn = screen.getAllByText(/^leaf/).map(({ textContent }) => textContent);
  // The first 100 and the last 10 are drawn, 110 names without a repeat.
  expect(drawn).toEqual([...ids.slice(0, 100), ...ids.slice(-10)]);
  // The view goes before the designer and the project whose cells it reads.
  unmount();
  designer.dispose();
  await project.close();
});
