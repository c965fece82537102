/*
 * Checks which category fileCategoryOf gives to names with, without and with misleading
 * extensions.
 */
import { expect, onTestFinished, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { fileCategoryOf } from "./file-category";

test.each([
  ["report.PDF", undefined, "PDF"],
  ["archive.tar.gz", undefined, "ZIP"],
  ["README", undefined, "FOLDER"],
  [".env", undefined, "UNKNOWN"],
  ["download", "https://files.example/download", "UNKNOWN"],
  ["2601.01234", "https://papers.example/pdf/2601.01234", "PDF"],
])("%s at %s is of the category %s", (name, address, category) => {
  // The last case needs a known paper host, since "01234" after the dot is no known extension.
  onTestFinished(replaceDeployment({ mediaHosts: { images: [], videos: [], papers: ["papers.example"] } }));
  expect(fileCategoryOf(name, address)).toBe(category);
});
