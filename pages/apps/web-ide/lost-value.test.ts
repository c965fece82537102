/*
 * Opens one small project for all cases and checks which words readLostValue finds for a lost
 * value, and whether it counts as readable. The cases cover the manifest, its layout file, a
 * scriptlet, a translation table, the package manifest and a file that belongs to no block.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { openTestProject } from "#/pages/flow/workspace/project/test-project";
import designer from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import { readLostValue } from "./lost-value";

const folder = "subflows/mail";
/**
 * The node sum gets its script from the executor's entry. The node tone has a reference for a
 * title, which the translation case has to trace back from the key. The comment's title stands
 * only in the layout file.
 */
const files = {
  "package.zv.yaml": "dependencies: {llm: 1.0.0}",
  "zv-locales/en.json": '{"tone": "Tone"}',
  [`${folder}/subflow.zv.yaml`]: `title: Morning mail
nodes:
  - {node_id: sum, title: Sum up, task: {executor: {name: python, options: {entry: scriptlets/s.py}}}}
  - {node_id: tone, title: "%tone%", values: []}`,
  [`${folder}/.subflow.ui.zv.json`]: '{"commentNodes": {"+comment-1": {"title": "Comment #1"}}}',
};

let project: Awaited<ReturnType<typeof openTestProject>>;
beforeAll(async () => {
  project = await openTestProject(files);
});
afterAll(() => project.close());

const [flow, layout] = [`${folder}/subflow.zv.yaml`, `${folder}/.subflow.ui.zv.json`];

// Each row gives the path, the place with slashes between its keys, the expected words and
// isReadable. Two undefined mean that nothing is told.
test.each([
  [flow, "description", ["Morning mail", "Description"], true],
  [flow, "nodes/sum/title", ["Morning mail", "Sum up", "Title"], true],
  [flow, "nodes/sum/inputs_from/title/value", ["Morning mail", "Sum up", "title"], true],
  [flow, "nodes/sum/inputs_from/title/from_node", ["Morning mail", "Sum up", "title", "Connections"], false],
  [flow, "nodes/sum/task/inputs_def/text/json_schema", ["Morning mail", "Sum up", "text", "Type"], false],
  [`${folder}/scriptlets/s.py`, "", ["Morning mail", "Sum up", "Scriptlet"], true],
  [layout, "commentNodes/+comment-1/content", ["Morning mail", "Comment #1"], true],
  [layout, "nodes/sum/rfNode", undefined, undefined],
  ["zv-locales/en.json", "tone", ["Morning mail", "Tone", "Title", "Translation"], true],
  ["package.zv.yaml", "dependencies/llm", ["llm"], true],
  [".zavik/.storage.json", "", undefined, undefined],
])("what was lost in %s at %j is told in words", (path, place, words, isReadable) => {
  // Splitting an empty text would give one empty key, so a place for the whole file becomes an
  // empty list.
  const lost = { path: `/app/workspace/${path}`, place: place ? place.split("/") : [], value: "Mine" };
  const told = readLostValue(lost, project, tableTranslate(designer, "en"));
  expect([told?.place, told?.isReadable]).toEqual([words, isReadable]);
});
