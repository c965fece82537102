import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { createDesignerCards } from "#/pages/designer/blocks/designer-cards";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { DesignerCanvas } from "./designer-canvas";

let close = async () => {};
afterEach(async () => {
  leaveUser();
  await close();
});

const flow = `nodes:
  - {node_id: leaf, values: []}
  - {node_id: water, values: []}
  - {node_id: cup, values: []}`;
const layout = JSON.stringify({ commentNodes: { note: { title: "note" } } });

/** The ways to delete something, and what should then be left. */
const ways: readonly (readonly [string, (nodeOf: (name: string) => HTMLElement) => unknown, string])[] = [
  [
    "the menu of what is selected",
    (nodeOf) => {
      fireEvent.contextMenu(nodeOf("water"));
      return press("Delete", "menuitem");
    },
    "leaf cup note",
  ],
  ["the menu of a step", (nodeOf) => openMenu(nodeOf("water")), "leaf cup note"],
  ["the menu of a comment", (nodeOf) => openMenu(nodeOf("note")), "leaf water cup"],
  [
    "a key",
    async (nodeOf) => {
      const node = nodeOf("water");
      fireEvent.click(node);
      node.focus();
      fireEvent.keyDown(node, { key: "Delete", code: "Delete" });
      fireEvent.keyUp(node, { key: "Delete", code: "Delete" });
    },
    "leaf cup note",
  ],
];

async function openMenu(node: HTMLElement): Promise<void> {
  fireEvent.click(within(node).getByRole("button", { name: "More actions" }));
  await press("Delete", "menuitem");
}

test.each(ways)("%s deletes what people have pointed at, once they agree", async (_, remove, left) => {
  const { project, open } = await openTestDesigners(
    { "flows/main/flow.zv.yaml": flow, "flows/main/.flow.ui.zv.json": layout },
    { createCards: createDesignerCards },
  );
  const designer = open();
  close = async () => {
    designer.dispose();
    await project.close();
  };
  const stores = () => [...designer.nodes.$.peek().values(), ...designer.comments.$.peek().values()];
  for (const { measured$ } of stores()) measured$.set({ width: 450, height: 100 }); // until then they are hidden
  const { container } = await renderForUser(<DesignerCanvas designer={designer} />);
  const nodeOf = (name: string) => container.querySelector<HTMLElement>(`[data-id$=":${name}"]`)!;
  const there = () =>
    stores()
      .map(({ nodeId }) => nodeId)
      .join(" ");
  for (const [answer, rest] of [
    ["Cancel", "leaf water cup note"],
    ["Delete", left],
  ] as const) {
    await remove(nodeOf);
    await screen.findByRole("alertdialog");
    expect(there()).toBe("leaf water cup note");
    await press(answer);
    await waitFor(() => expect(there()).toBe(rest));
  }
});
