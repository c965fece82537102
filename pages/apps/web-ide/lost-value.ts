/*
 * Turns the path and place of a value that gave way into words people know, such as the flow's
 * title, the node's title and the field. readLostValue gets these words from namesOf and tells
 * nothing when there are none to be had. namesOf goes by the kind of file: package manifest,
 * translation table, block manifest, layout, then whatever else lies in a block's folder. Below
 * it, fieldsAt puts the keys of a place into words, and whereTextIs finds the title or description
 * that uses a translation key.
 */
import { tryParseJson } from "#/base/json";
import { isPathInside, posixPath } from "#/base/posix-path";
import { fieldsOf, textOf } from "#/base/read-fields";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import { layoutPathOf } from "#/pages/flow/model/identifiers";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";
import type { FlowLike, SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import type { GaveWay } from "#/pages/flow/workspace/project/join/join-files";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import type { LostValue } from "#/pages/kit/lost-values-note";

type Place = readonly string[];
type Project = Pick<OpenProject, "files" | "workspace">;

/** Fields that people know by a name of their own. */
const fieldWords = {
  title: "blockEditor.title",
  description: "blockEditor.description",
  icon: "blockEditor.icon",
  executor: "blockEditor.executor.title",
  timeout: "blockEditor.runningConfig.timeout",
  progress_weight: "blockEditor.runningConfig.progressWeight",
  ignore: "nodeActions.skipEnable",
  json_schema: "inputHandleEditor.handleTypeTitle",
  nullable: "inputHandleEditor.nullable",
  from_node: "blockEditor.manageConnection",
  from_flow: "blockEditor.manageConnection",
  slots: "slots.title",
} as const;

/** Lists whose entries bear names that people have given. */
const namedEntries: ReadonlySet<string> = new Set([
  "inputs_from",
  "inputs_def",
  "outputs_from",
  "outputs_def",
  "values",
  "cases",
  "dependencies",
]);

/** What stands there is for programs to read. */
const codedFields: ReadonlySet<string> = new Set([
  "executor",
  "expressions",
  "from_flow",
  "from_node",
  "json_schema",
  "slots",
]);

/** Nothing for what nobody would miss, such as where a node stood. Reads cells. */
export function readLostValue(
  { path, place, value }: GaveWay,
  project: Project,
  words: DesignerTranslate,
): LostValue | undefined {
  const names = namesOf(path, place, project, words);
  // One coded key anywhere along the place is enough, so a value deep inside a json_schema is
  // unreadable too.
  const isReadable = !place.some((key) => codedFields.has(key));
  // Only undefined drops the value. An empty list of names still passes, and the value is then
  // told without a place. Empty names, such as that of a comment without a title, are left out.
  return names && { place: names.filter(Boolean), value, isReadable };
}

function namesOf(
  path: string,
  place: Place,
  { files, workspace: { packageMeta } }: Project,
  words: DesignerTranslate,
): Place | undefined {
  if (path === packageMeta.packagePath) return fieldsAt(place, words);
  if (isPathInside(path, `${packageMeta.packageDir}/zv-locales`)) {
    // A table's first key is the name of the text: tone is looked up as %tone%. If no flow uses
    // it, only the panel's name is left to tell.
    return [...whereTextIs(`%${place[0]}%`, packageMeta, words), words("l10n.openPanel")];
  }
  const metas = [...packageMeta.flowLikes(), ...packageMeta.taskBlocks.byName.values()];
  const meta = metas.find(({ manifestDir }) => isPathInside(path, manifestDir));
  if (!meta) return undefined;
  if (path === meta.manifestPath) {
    // Outside the nodes the fields belong to the block itself, so description gives the block's
    // title and the word for description.
    if (place[0] !== "nodes" && place[0] !== "slot_nodes") return [titleOf(meta), ...fieldsAt(place, words)];
    const [, id = "", ...rest] = place;
    // For nodes/sum/title the id is sum and the rest is title. A node that is no longer in the
    // manifest goes by its id.
    return [titleOf(meta), titleOfNode(meta.nodes.get(id)) ?? id, ...fieldsAt(rest, words)];
  }
  if (path === layoutPathOf(meta.manifestPath)) {
    const [shelf, id = ""] = place;
    const comments = fieldsOf(fieldsOf(tryParseJson(files.read(path) ?? "")).commentNodes);
    // In a layout only comments are worth telling. Anything else there, such as nodes/sum/rfNode,
    // gives undefined.
    return shelf === "commentNodes" ? [titleOf(meta), textOf(fieldsOf(comments[id]).title) ?? ""] : undefined;
  }
  // What remains is another file in the block's folder. It is told by the node whose script it is,
  // or by its own file name if no node has it.
  const node = [...meta.nodes.values()].find(({ $ }) => $.scriptPath.value === path);
  return [titleOf(meta), titleOfNode(node) ?? posixPath.basename(path), words("scriptlet")];
}

/** Texts that are told in several languages stand in tables, by keys. */
function whereTextIs(reference: string, packageMeta: PackageMeta, words: DesignerTranslate): Place {
  for (const meta of packageMeta.flowLikes()) {
    // The undefined at the front stands for the flow itself, whose own title and description are
    // looked at before those of its nodes.
    for (const node of [undefined, ...meta.nodes.values()]) {
      const { title, description } = (node ?? meta).manifest.$;
      const field = [title, description].findIndex((text) => text.value === reference);
      const names = [titleOf(meta), titleOfNode(node) ?? ""];
      // The first use ends the search, so a key used in two places is told for the first. For the
      // flow itself the node's name is empty, and readLostValue leaves it out.
      if (field !== -1) return [...names, words(fieldWords[field === 0 ? "title" : "description"])];
    }
  }
  return [];
}

function titleOf({ manifest, manifestName, translations }: FlowLike | SharedBlockMeta): string {
  // An empty title falls back to the manifest's name too, hence no ?? here.
  return translations.display(manifest.$.title.value) || manifestName;
}

function titleOfNode(node: NodeMeta | undefined): string | undefined {
  // Undefined only without a node, so callers can put their own fallback after ??.
  return node && (node.$.title.value || node.nodeId);
}

function fieldsAt(place: Place, words: DesignerTranslate): Place {
  return place.flatMap((key, index) => {
    // A key right below one of these lists is a name and stays as written:
    // inputs_from/title/from_node gives title and the word for connections, not the word for a
    // title.
    if (namedEntries.has(place[index - 1] ?? "")) return key;
    // Keys without a word drop out. The check for own keys keeps an inherited one, such as
    // toString, from passing for a field.
    return Object.hasOwn(fieldWords, key) ? words(fieldWords[key as keyof typeof fieldWords]) : [];
  });
}
