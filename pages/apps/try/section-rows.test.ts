/*
 * Runs a real PackageList on a made-up search and checks which rows its section gives, first
 * during the load and then after it.
 */
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { createMemoryStore } from "#/pages/client/key-value-store";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { sectionRows } from "./section-rows";

/**
 * The names double as the expected rows. A package without platforms passes, while mac does not
 * although one of its two entries is linux, and graphics is held back by its gpu.
 */
const packages = {
  anywhere: undefined,
  linux: [{ os: "linux", cpu: "x64" }],
  mac: [{ os: "linux" }, { os: "darwin" }],
  graphics: [{ gpu: "nvidia" }],
};

test.each([
  ["packages that the cloud can run", packages, true, ["title", "anywhere", "linux"]],
  ["that there are none", { mac: packages.mac }, true, ["title", "none"]],
  ["only the title of a folded section", packages, false, ["title"]],
  ["nothing beside a failure", undefined, true, ["title"]],
])("a section shows %s", async (_, found, isOpen, rows) => {
  const items = Object.entries(found ?? {}).map(
    ([name, platform]) => ({ name, platform }) as PackageListItem,
  );
  // Without a next page the list is over, which is why the mac case ends in "none" and not in
  // "loading".
  const search = async () => {
    if (!found) throw new Error("The service is down");
    return { items, next: undefined };
  };
  const list = new PackageList(cell("en"), { search, store: createMemoryStore() });
  const read = () => sectionRows([{ key: "own", title: "Own", isOpen, list }]);
  // Not awaited yet, so that the rows can be read while the load is under way. A folded section
  // has no loading row to check.
  const loading = list.packages.reload();
  if (isOpen) expect(read().map(({ kind }) => kind)).toEqual(["title", "loading"]);
  // The failing case waits here too, so reload must settle without throwing and leave the failure
  // to the state.
  await loading;
  expect(read().map((row) => (row.kind === "package" ? row.found.name : row.kind))).toEqual(rows);
  list.dispose();
});
