/*
 * Checks how paths are changed between what people type and what is stored, and how a proposed
 * path gets its place, mark and extension.
 */
import { expect, test } from "vitest";
import { proposedSavePath, splitSavePath, storedPathOf, typedPathOf } from "./save-path";

/**
 * Written out here, so a change of CLOUD_STORAGE_PATH makes these tests fail.
 */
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
  ["a.jpg", ["a", "jpg"], `${root}/a_23456789.jpg`],
  [`${root}/a.jpg`, [`${root}/a`, "jpg"], `${root}/a.jpg`],
  ["v1.jpg/report", ["v1.jpg/report"], `${root}/v1.jpg/report_23456789.png`],
  ["report.final", ["report.final"], `${root}/report.final_23456789.png`],
  ["photos/", ["photos/"], `${root}/photos/`],
])("the file %j is proposed as a new one, of a kind that is allowed", (path, parts, whole) => {
  // Since final isn't an allowed extension, it stays in the name, and png, the first one allowed,
  // is added.
  expect(splitSavePath(path, ["png", "jpg"])).toEqual(parts);
  const filters = [{ name: "Pictures", extensions: ["png", "jpg"] }];
  // The last eight digits of 123456789 make the mark _23456789.
  expect(proposedSavePath(path, { "ui:options": { filters } }, 123456789)).toBe(whole);
});
