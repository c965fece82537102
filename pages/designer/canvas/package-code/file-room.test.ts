/*
 * Fills one flow through guarded cells until the file's room is used up, and checks that the text
 * can still be opened afterwards. Twenty steps share a single FileRoom, since fileRoomOf gives one
 * per manifest, so what one cell takes is missing for the next. The second test leaves the room
 * ample and looks only at what the reader turns away.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { booleanOf } from "#/base/read-fields";
import { executorOptions$ } from "#/pages/designer/blocks/executor-options";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { checkLength } from "#/pages/flow/model/yaml/yaml-text";
import { FileRoom, fileRoomOf } from "./file-room";

let close: (() => unknown)[] = [];
afterEach(async () => {
  vi.restoreAllMocks();
  for (const end of close.toReversed()) await end();
});

const table = Array.from({ length: 2500 }, (_, row) => ({ day: row, town: "Lisbon", cups: 3 }));

test("the code of packages fills a file as far as it can be opened again, whatever else people do in it", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const ids = Array.from({ length: 20 }, (_, index) => `n${index}`);
  const path = "/app/workspace/flows/main/flow.zv.yaml";
  const { project, open } = await openTestDesigners({
    "flows/main/flow.zv.yaml": `nodes: [${ids.map((id) => `{node_id: ${id}, task: self::brew}`).join()}]`,
  });
  const designer = open();
  close = [project.close, () => designer.dispose()];
  // Shows how often the whole file is gone through.
  const count = vi.spyOn(designer.flow.manifest, "toJSON");
  const cells = ids.map((id) => fileRoomOf(designer).guard(executorOptions$(designer.flow.nodes.peek(id)!)));
  const write = (value: unknown) => {
    for (const cell$ of cells) cell$.set(value);
  };
  const written = () => cells.filter((cell$) => (cell$.peek() as { table?: unknown }).table).length;

  write({ table });
  const most = written();
  expect(most).toBeGreaterThan(8);
  expect(most).toBeLessThan(20);
  // Twenty writes, one count: the first growth counts the room, and each later write only takes
  // its own difference off.
  expect(count).toHaveBeenCalledTimes(1);
  const text = () => project.files.read(path)!;
  for (const _ of checkLength(text()));

  // What stands there can be changed and taken away, and makes room for others.
  cells[0]!.set({ table: table.toReversed() });
  // The same rows in another order don't grow the value, so this passes with no room left.
  expect(cells[0]!.peek()).toEqual({ table: table.toReversed() });
  cells[0]!.set({});
  // Refused before, this one now fits into what the first cell has given back.
  cells[19]!.set({ table });
  expect(written()).toBe(most);

  // People have brought as much themselves meanwhile.
  write({});
  // An edit past the guard makes the room forget its number, so the next growth counts these
  // twelve tables too.
  designer.flow.upsertNodes([
    { node_id: "own", title: "x", values: Array.from({ length: 12 }, () => table) },
  ]);
  write({ table });
  expect(written()).toBeLessThan(most);
  for (const _ of checkLength(text()));
});

test("the code of packages writes nothing that can't be read where it stands", () => {
  const room = new FileRoom({ onDidEdit: noop, room: 1_000_000 } as never);
  const nullable$ = cell<unknown>(false);
  const guarded$ = room.guard(nullable$, booleanOf);
  const held = [{}, true, null, undefined].map((value) => {
    guarded$.set(value);
    return nullable$.peek();
  });
  // The reader refuses {} and null, so the value before them stays; undefined passes without being
  // read.
  expect(held).toEqual([false, true, true, undefined]);
});
