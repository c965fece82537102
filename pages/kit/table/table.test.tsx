/*
 * Takes a small table through one long session: sorting, choosing with mouse and keys, opening,
 * and events inside a field. The steps build on each other, since the sort, the chosen rows, the
 * active row and the count of opened rows carry over from one to the next.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { ReactiveMap } from "#/base/reactive-map";
import type { Column } from "./column";
import type { TableSort } from "./sort-rows";
import { Table } from "./table";

interface File {
  readonly key: string;
  readonly size: number;
}

const files: readonly File[] = [
  { key: "b", size: 3 },
  { key: "a", size: 1 },
  { key: "locked", size: 4 },
  { key: "c", size: 2 },
];
/**
 * Stands outside the component, as does `isDisabled`, so that both stay the same from render to
 * render.
 */
const columns: readonly Column<File>[] = [
  { key: "name", title: "Name", width: "1fr", draw: ({ key }) => key },
  {
    key: "size",
    title: "Size",
    width: "1fr",
    // Puts a field into each row, for the check that the table leaves a field's events alone.
    draw: ({ size, key }) => <input aria-label={`size of ${key}`} defaultValue={size} />,
    compare: (a, b) => a.size - b.size,
  },
];
const isDisabled = ({ key }: File) => key === "locked";

test("rows are sorted by their heads, chosen as they stand, and opened; a field in a row keeps its keys", () => {
  // Idle callbacks run at once, so nothing waits for a browser to be idle.
  vi.stubGlobal("requestIdleCallback", (run: () => void) => run());
  vi.stubGlobal("cancelIdleCallback", () => {});
  const chosen = new ReactiveMap<string, File>();
  const open = vi.fn();
  function Files() {
    const [sort, setSort] = useState<TableSort>();
    return (
      <Table
        label="Files"
        rows={files}
        columns={columns}
        sort={sort}
        onSort={setSort}
        chosen={chosen}
        isDisabled={isDisabled}
        onOpen={open}
      />
    );
  }
  const openMenu = vi.fn();
  const { unmount } = render(
    <div onContextMenu={openMenu}>
      <Files />
    </div>,
  );
  const table = screen.getByRole("grid");
  const shown = () =>
    [...table.querySelectorAll<HTMLElement>("[data-key]")].map(({ dataset }) => dataset["key"]);
  const sortBySize = () => fireEvent.click(screen.getByRole("button", { name: "Size" }));
  // Fired on the grid itself, since the table ignores keys whose target lies deeper.
  const press = (key: string, keys = {}) => fireEvent.keyDown(table, { key, ...keys });

  expect(shown()).toEqual(["b", "a", "locked", "c"]);
  sortBySize();
  // The first click sorts upwards and the second downwards, so the sizes read 4, 3, 2, 1.
  sortBySize();
  expect(shown()).toEqual(["locked", "b", "c", "a"]);
  // This click chooses nothing, as the row is disabled. The next one sets the anchor at b, and the
  // range to a then takes in c, which stands between them on the screen.
  fireEvent.click(screen.getByText("locked"));
  fireEvent.click(screen.getByText("b"));
  fireEvent.click(screen.getByText("a"), { shiftKey: true });
  fireEvent.contextMenu(screen.getByText("locked")); // it would be a menu for the others
  expect(openMenu).not.toHaveBeenCalled();
  expect([...chosen.keys()]).toEqual(["b", "c", "a"]);
  expect(screen.getAllByRole("row", { selected: true })).toHaveLength(3);

  // With control held, the active row moves to b and the three chosen rows stay. Enter then opens
  // b alone.
  press("Home", { ctrlKey: true });
  press("Enter");
  expect([chosen.size, open.mock.calls]).toEqual([3, [[files[0]]]]);
  // Without control, the row reached becomes the only one chosen.
  press("ArrowDown");
  expect([...chosen.keys()]).toEqual(["c"]);
  const field = screen.getByRole("textbox", { name: "size of a" });
  // Neither these keys nor the click after them may change the choice or open a row.
  for (const key of ["ArrowUp", "a", "Enter"]) fireEvent.keyDown(field, { key, ctrlKey: true });
  fireEvent.click(field);
  expect([[...chosen.keys()], open.mock.calls.length]).toEqual([["c"], 1]);

  // The third click ends the sorting, and the rows stand as they were given.
  sortBySize();
  expect(shown()).toEqual(["b", "a", "locked", "c"]);
  unmount();
});
