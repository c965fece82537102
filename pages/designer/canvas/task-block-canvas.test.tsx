import { cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { Designers } from "#/pages/designer/blocks/designers";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { TaskBlockCanvas } from "./task-block-canvas";

afterEach(leaveUser);

test("who changes one setting of a block keeps those beside it", async () => {
  const { project, packageMeta, services } = await openTestDesigners({
    "tasks/brew/task.zv.yaml": `executor: {name: python, options: {entry: brew.py}}
additional_inputs: {handle: "[internal]", description: Cups, json_schema: {type: number}}`,
  });
  const designers = new Designers(services);
  const block = packageMeta.taskBlocks.byName.peek("brew")!;
  const designer = designers.openTaskBlock(block);
  designer.node.measured$.set({ width: 450, height: 100 }); // until then it is hidden
  await renderForUser(<TaskBlockCanvas designer={designer} />);
  const write = (name: string, value: string) => {
    const field = screen.getByRole("textbox", { name });
    fireEvent.change(field, { target: { value } });
    fireEvent.blur(field);
  };
  write("Function", "steep");
  write("Custom type name", "cups");
  expect(block.manifest.toJSON()).toMatchObject({
    executor: { name: "python", options: { entry: "brew.py", function: "steep" } },
    additional_inputs: { description: "Cups", json_schema: { type: "number" }, kind: "cups" },
  });
  cleanup();
  designers.dispose();
  await project.close();
});
