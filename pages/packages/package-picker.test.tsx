/*
 * Checks the two ways to pick a block in the picker, straight from its row and after reading about
 * it, and that a huge list of outputs is drawn only in part. The registry's answers are replaced
 * by small made-up packages, and the package list is given its own search and a store in memory.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { registryPackageInfoCache } from "#/pages/flow/workspace/registry/package-info-cache";
import { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { BlockDetail } from "./block-detail";
import { PackagePicker } from "./package-picker";

afterEach(leaveUser);

test("the block is picked that people have pointed at, or read about", async () => {
  const packages = { sea: ["tide", "wave"], sky: ["rain", "snow"] };
  const items = Object.entries(packages).map(([name, blocks]) => {
    const listed = blocks.map((block) => ({ name: block, type: "task" }));
    return { name, version: "1.0.0", maintainers: [], blocks: listed };
  });
  vi.spyOn(registryPackageInfoCache, "getPackageInfo").mockImplementation(async (packageName) => {
    const blocks = packages[packageName as "sea"].map((blockName) => {
      // The resource name joins both names, as in `sky::snow`, so the expectations can tell which
      // block was picked.
      return { packageName, blockName, blockResourceName: `${packageName}::${blockName}` };
    });
    return { packageName, blocks } as never;
  });
  const pickerPackages = new PackageList(cell("en"), {
    store: createMemoryStore(),
    search: async () => ({ items, next: undefined }) as never,
  });
  const pick = vi.fn();
  await renderForUser(<PackagePicker title="Blocks" onPickBlock={pick} onClose={() => {}} />, {
    pickerPackages,
  });
  // Without `onPickPackage` the packages have no such button of their own, and both are open from
  // the start. The buttons thus belong to tide, wave, rain and snow, in this order, and the last
  // one picks snow.
  const buttons = await screen.findAllByRole("button", { name: "Choose" });
  await act(async () => fireEvent.click(buttons.at(-1)!));
  await press("wave");
  await press("Choose this Block");
  expect(pick.mock.calls).toEqual([
    [expect.objectContaining({ blockResourceName: "sky::snow" })],
    [expect.objectContaining({ blockResourceName: "sea::wave" })],
  ]);
});

test("of a block's thousands of outputs those are drawn to which one comes near", async () => {
  const outputHandleDefs = Array.from({ length: 3000 }, (_, index) => ({ handle: `cup ${index}` }));
  const block = { packageName: "tea", blockName: "pour", blockResourceName: "tea::pour", outputHandleDefs };
  await renderForUser(<BlockDetail block={block as never} />);
  // The block has neither inputs nor slots, so each `li` is an output.
  expect(document.querySelectorAll("li")).toHaveLength(100);
});
