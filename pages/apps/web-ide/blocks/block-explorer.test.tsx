/*
 * Renders the explorer over a project of three subflow blocks, drags the last onto the first, then
 * opens a block and removes it. The small text of each row holds the block's name, so reading
 * those texts in order gives the list to compare.
 */
import { cleanup, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { openTestProject } from "#/pages/flow/workspace/project/test-project";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { BlockRuns } from "../block-run";
import { Ide } from "../ide";
import { BlockExplorer } from "./block-explorer";

afterEach(leaveUser);

test("a block goes where people drop it, and one that they remove shows nowhere any more", async () => {
  const pathOf = (name: string) => `subflows/${name}/subflow.zv.yaml`;
  const names = ["brew", "pour", "serve"];
  const project = await openTestProject(Object.fromEntries(names.map((name) => [pathOf(name), "nodes: []"])));
  const ide = new Ide("project", new BlockRuns());
  await renderForUser(<BlockExplorer open={{ project, ide } as never} />);
  const listed = () => screen.getAllByRole("listitem").map((row) => row.querySelector("small")!.textContent);
  const row = (name: string) =>
    screen.getAllByRole("listitem")[listed().indexOf(name)]!.querySelector("button")!;
  expect(listed()).toEqual(names);

  // Both events share one object, because the drop reads what the drag start has written into it.
  // Dropping "serve" on "brew" takes place 0, and the other two follow in their old order.
  const dataTransfer = new DataTransfer();
  fireEvent.dragStart(row("serve"), { dataTransfer });
  fireEvent.drop(row("brew"), { dataTransfer });
  await waitFor(() => expect(listed()).toEqual(["serve", "brew", "pour"]));

  // The click opens the block first, so that its removal also has a focused resource to clear.
  fireEvent.click(row("brew"));
  fireEvent.contextMenu(row("brew"));
  await press("Remove Block", "menuitem");
  await press("Remove Block");
  await waitFor(() => expect(listed()).toEqual(["serve", "pour"]));
  expect(ide.focusedResource$.peek()).toBeUndefined();
  cleanup();
  await project.close();
});
