import { expect, test } from "vitest";
import { proposedSavePath, splitSavePath, storedPathOf, typedPathOf } from "./save-path";

const root = "/zavik-driver/cloud-storage";

test.each([
  ["out/a", `${root}/out/a`, "out/a"],
  ["/out/a", `${root}/out/a`, "out/a"],
  ["/zavik-driver/zavik-storage/a", "/zavik-driver/zavik-storage/a", "/zavik-driver/zavik-storage/a"],
  ["", "", ""],
])("the typed path %j", (typed, stored, shown) => {
  expect(storedPathOf(typed)).toBe(stored);
  expect(typedPathOf(stored)).toBe(shown);
});

test.each([
  ["a.jpg", ["a", "jpg"], `${root}/a.jpg`],
  ["v1.jpg/report", ["v1.jpg/report"], `${root}/v1.jpg/report.png`],
  ["report.final", ["report.final"], `${root}/report.final.png`],
  ["photos/", ["photos/"], `${root}/photos/`],
])("the extension of %j", (path, parts, whole) => {
  expect(splitSavePath(path, ["png", "jpg"])).toEqual(parts);
  const filters = [{ name: "Pictures", extensions: ["png", "jpg"] }];
  expect(proposedSavePath(path, { "ui:options": { filters } })).toBe(whole);
});
