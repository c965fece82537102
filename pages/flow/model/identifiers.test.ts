/*
 * Checks how manifest paths are taken apart, and that long names and paths don't slow the patterns
 * down.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { parseBlockResourceName, parseManifestPath } from "./identifiers";

test.each([
  ["/app/tea/flows/cup/flow.zv.yaml", "/app/tea", "tea", "flow", "cup"],
  ["/app/@me/tea-1.0.0/tasks/pour/task.zv.yml", "/app/@me/tea-1.0.0", "@me/tea-1.0.0", "task", "pour"],
  ["/app/tea/flows/cup/task.zv.yaml"],
  ["/flows/cup/flow.zv.yaml"],
])("the path %j leads to the manifest of %s", (path, packageDir?, packageFolder?, type?, name?) => {
  // Cases without a package directory expect undefined: one has a task file under "flows", the
  // other no package folder.
  expect(parseManifestPath(path)).toEqual(packageDir && { packageDir, packageFolder, type, name });
});

test.each([
  ["a block's name", parseBlockResourceName, "-"],
  ["a path", parseManifestPath, "@"],
])("%s of any length is read in a moment", (_, parse, letter) => {
  // Trying 80,000 starts over the whole rest would take billions of steps.
  const workedMs = countWork();
  parse(letter.repeat(80_000));
  expect(workedMs()).toBeLessThan(1000);
});
