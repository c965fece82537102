/*
 * Opens a task block from a short YAML text, works its form as people would, and reads the outcome
 * from the block's manifest. The tests share openBlock, which builds project, designer and view,
 * and leaves the clean-up in `close` for afterEach. They compare with toMatchObject, so fields
 * they don't name may be there too.
 */
import { fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { Designers } from "#/pages/designer/blocks/designers";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { memoryCloudFiles } from "#/pages/storage/data/memory-cloud-files";
import { SectionViewsContext } from "./sections/section-view";
import { sectionViews } from "./sections/section-views";
import { TaskBlockCanvas } from "./task-block-canvas";

/**
 * Does nothing until openBlock replaces it, so afterEach can call it even if the project never
 * opened.
 */
let close = async () => {};
afterEach(async () => {
  leaveUser();
  await close();
});

async function openBlock(text: string, stores?: Parameters<typeof renderForUser>[1]) {
  const { project, packageMeta, services } = await openTestDesigners({ "tasks/brew/task.zv.yaml": text });
  const designers = new Designers(services);
  // Set before the block is opened and drawn, so that a failure in either still gets cleaned up.
  // The designers go before the project does.
  close = async () => {
    designers.dispose();
    await project.close();
  };
  const block = packageMeta.taskBlocks.byName.peek("brew")!;
  const designer = designers.openTaskBlock(block);
  designer.node.measured$.set({ width: 450, height: 100 }); // until then it is hidden
  const views = <TaskBlockCanvas designer={designer} />;
  await renderForUser(<SectionViewsContext value={sectionViews}>{views}</SectionViewsContext>, stores);
  return block.manifest;
}

test("who changes one setting of a block keeps those beside it", async () => {
  const manifest = await openBlock(`executor: {name: python, options: {entry: brew.py}}
additional_inputs: {handle: "[internal]", description: Cups, json_schema: {type: number}}`);
  // Changes the field and then leaves it, as somebody who types and moves on would.
  const write = (name: string, value: string) => {
    const field = screen.getByRole("textbox", { name });
    fireEvent.change(field, { target: { value } });
    fireEvent.blur(field);
  };
  write("Function", "steep");
  write("Custom type name", "cups");
  // Only `function` and `kind` are new here. The entry, the description and the schema come from
  // the text above, and losing one of them fails the test.
  expect(manifest.toJSON()).toMatchObject({
    executor: { name: "python", options: { entry: "brew.py", function: "steep" } },
    additional_inputs: { description: "Cups", json_schema: { type: "number" }, kind: "cups" },
  });
});

test("a file that people choose for an input is there", async () => {
  const manifest = await openBlock(
    'inputs_def: [{handle: photo, json_schema: {type: string, "ui:widget": file}}]',
    { cloudFiles: memoryCloudFiles({ "/lake.jpg": "lake" }) },
  );
  await press(/^photo: /);
  fireEvent.click(await screen.findByRole("row", { name: /lake/ }));
  await press("Select");
  expect(manifest.toJSON()).toMatchObject({
    inputs_def: [{ value: "/zavik-driver/zavik-storage/lake.jpg" }],
  });
});

test("a slot that people have opened goes when they agree, and no other does", async () => {
  const manifest = await openBlock("slot_nodes: [{node_id: sip, slot: {}}, {node_id: gulp, slot: {}}]");
  // The second button belongs to `gulp`, so `sip` has to be the one that stays.
  fireEvent.click(screen.getAllByRole("button", { name: "Slot Node Config" })[1]!);
  // Refusing comes first and has to leave both slots. The second round presses Delete twice, once
  // to ask and once to agree.
  for (const [answer, count] of [
    ["Cancel", 2],
    ["Delete", 1],
  ] as const) {
    await press("Delete");
    await press(answer);
    // Arrays have to agree in length even here, so slice(0, 1) allows `sip` and nothing after it.
    expect(manifest.toJSON()).toMatchObject({
      slot_nodes: ["sip", "gulp"].slice(0, count).map((id) => ({ node_id: id })),
    });
  }
});
