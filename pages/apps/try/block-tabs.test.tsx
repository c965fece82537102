/*
 * Renders `BlockTabs` for two packages: one in which a name occurs twice, and one with far more
 * blocks than get tabs.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { BlockTabs } from "./block-tabs";

afterEach(leaveUser);

/**
 * `enteredFor` hands out a new empty cell at each call, which will do here, as nothing is entered.
 */
const tryStore = () => ({ enteredFor: () => cell(new Map()), dispose: noop });

test("a package may have a task and a subflow of one name", async () => {
  const blocks = ["task", "subflow"].map((type) => ({ blockName: "brew", type }));
  const info = { blocks } as never;
  const tabs = <BlockTabs info={info} blockName="" taskId="" onShowBlock={noop} />;
  await renderForUser(tabs, { tryStore: tryStore() });
  // Both blocks are called `brew`, so keying them by name leaves one.
  expect(screen.getAllByRole("tab")).toHaveLength(1);
});

test("of thousands of blocks one is looked for, and only a part of them is drawn", async () => {
  // 3000 is above the limit of 100 tabs, so a combobox is drawn instead.
  const blocks = Array.from({ length: 3000 }, (_, index) => ({ blockName: `brew-${index}`, type: "task" }));
  const show = vi.fn();
  await renderForUser(
    <BlockTabs info={{ blocks } as never} blockName="brew-2999" taskId="" onShowBlock={show} />,
    { tryStore: tryStore() },
  );
  await press("Public Shared Blocks", "combobox");
  // 500 of the 3000 options are drawn, and the chosen one is among them although it is the last of
  // the list.
  expect(document.querySelectorAll("[role=option]")).toHaveLength(500);
  expect(document.querySelector("[role=option][aria-selected=true]")!.textContent).toBe("brew-2999");
  await act(async () => fireEvent.click(screen.getByText("brew-7")));
  expect(show).toHaveBeenCalledWith("brew-7");
});
