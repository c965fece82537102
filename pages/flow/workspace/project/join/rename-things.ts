/*
 * Renames things within a map from paths to texts, which is changed in place. Where a name is part
 * of a path, the files move first, and then the mentions are rewritten. For manifests, a callback
 * sees each text with the keys that lead to it and answers a new text, or undefined to leave it.
 * JSON files are parsed instead and written anew, but only if their data has changed.
 */
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { mapTexts } from "#/base/map-texts";
import { isPathInside, posixPath } from "#/base/posix-path";
import {
  layoutPathOf,
  makeBlockResourceName,
  type NamedManifestType,
  parseBlockResourceName,
  parseManifestPath,
  SELF_PACKAGE_NAME,
  slotflowNameOf,
} from "../../../model/identifiers";
import { numberedTitle } from "../../../model/node-ids";
import { translationKeyOf } from "../../../model/translations/translation-tables";
import { holdsFreeData } from "./manifest-lists";
import { mayHoldOneOf, type Mention, rewriteManifest } from "./rewrite-manifest";
import type { Renames } from "./settle-names";

// Gives things in the files of a project other names, which all that speaks of them follows.

type Files = Map<string, string>;
type Rewrite = (mention: Mention) => string | undefined;

/** Flows and blocks, each in a folder that bears its name. */
export function renameManifests(files: Files, type: NamedManifestType, names: Renames): void {
  const folders = [...files.keys()].flatMap((path) => {
    const place = parseManifestPath(path);
    const name = place?.type === type && names.get(place.name);
    const folder = posixPath.dirname(path);
    return name ? [[folder, posixPath.join(posixPath.dirname(folder), name)] as const] : [];
  });
  // Whatever lies in the folder moves along, layout and scripts included: with cup renamed to mug,
  // `subflows/cup/subflow.zv.yaml` becomes `subflows/mug/subflow.zv.yaml`.
  movePaths(files, (path) => {
    const found = folders.find(([folder]) => isPathInside(path, folder));
    return found ? found[1] + path.slice(found[0].length) : path;
  });
  if (type === "flow") return;
  // `ui.blocks` lists bare names, while nodes hold references: `self::cup` is looked up as cup and
  // written back as `self::mug`. A subflow or task counts only directly in a node, at two keys
  // such as `nodes.subflow`; a slotflow only within `slots`.
  rewriteManifests(files, names, ({ place, value }) => {
    if (place.join(".") === "ui.blocks") return type === "slotflow" ? undefined : names.get(value);
    if (place.at(-1) !== type || (type === "slotflow" ? place.at(-2) !== "slots" : place.length !== 2))
      return undefined;
    return referenceTo(names.get(type === "slotflow" ? slotflowNameOf(value) : ownBlockOf(value)));
  });
}

/** Nodes of one flow or block. Those that get the next number get it in their titles too. */
export function renameNodes(files: Files, manifestPath: string, names: Renames): void {
  rewriteFile(files, manifestPath, names.keys(), ({ place, value, beside }) => {
    const [key, isOfNode] = [place.at(-1), place.length === 2];
    const isId = key === "node_id" && (isOfNode || place.at(-2) === "from_node");
    if (isId || place.join() === "forward_previews") return names.get(value);
    // The id is read from the former text, so it is still the old one here, whichever of the two
    // fields comes first.
    const id = key === "title" && isOfNode ? beside("node_id") : undefined;
    return id && titleAfter(value, id, names.get(id));
  });
  const { type, name } = parseManifestPath(manifestPath) ?? {};
  // A slot id means something only together with its block, so a `slot_node_id` follows just where
  // the node around it uses this one: with `self::cup` it does, with `cups::cup` it doesn't.
  if (type === "subflow" || type === "task") {
    // Others say what fills the slots of the block.
    rewriteManifests(files, names, ({ place, value, ofNode }) =>
      place.at(-1) === "slot_node_id" && ownBlockOf(ofNode(type)) === name ? names.get(value) : undefined,
    );
  }
  rewriteJson(files, layoutPathOf(manifestPath), names, (layout) =>
    isRecord(layout["nodes"]) ? { ...layout, nodes: withKeys(layout["nodes"], names) } : layout,
  );
}

export function renameComments(files: Files, layoutPath: string, names: Renames): void {
  rewriteJson(files, layoutPath, names, (layout) =>
    isRecord(layout["commentNodes"])
      ? { ...layout, commentNodes: withKeys(layout["commentNodes"], names) }
      : layout,
  );
}

/** Scripts of the nodes of one flow, by their paths. */
export function renameScripts(files: Files, manifestPath: string, names: Renames): void {
  const folder = posixPath.dirname(manifestPath);
  movePaths(files, (path) => names.get(path) ?? path);
  // The manifest writes scripts relative to its folder, so a search for their full paths would
  // find nothing and skip the file. The base name is in both spellings.
  const terms = Array.from(names.keys(), (path) => posixPath.basename(path));
  rewriteFile(files, manifestPath, terms, ({ place, value }) => {
    const path = place.at(-1) === "entry" ? names.get(posixPath.resolve(folder, value)) : undefined;
    return path && posixPath.relative(folder, path);
  });
}

/** Texts of the package, by their keys. */
export function renameTexts(files: Files, names: Renames): void {
  const refer = (value: string) => {
    const name = names.get(translationKeyOf(value) ?? "");
    return name === undefined ? undefined : `%${name}%`;
  };
  // What stands under free data is left alone even if it looks like a key: in the test, `%hello%`
  // changes in a description but not in the value of a handle.
  rewriteManifests(files, names, ({ place, value }) =>
    place.some(holdsFreeData) ? undefined : refer(value),
  );
  // Tables have the bare keys, layouts the `%key%` form. Setting a path that is already in the map
  // is fine during the loop, since it adds no entry.
  for (const path of files.keys()) {
    if (isTable(path)) rewriteJson(files, path, names, (table) => withKeys(table, names));
    if (path.endsWith(".ui.zv.json"))
      rewriteJson(files, path, names, (layout) => mapTexts(layout, (text) => refer(text) ?? text));
  }
}

/** Whether a file holds what the package says in one language. */
export const isTable = (path: string): boolean => /\/zv-locales\/[^/]+\.json$/.test(path);

/**
 * With `+value#1` becoming `+value#2`, "Value #1" becomes "Value #2". A title that doesn't end in
 * the old number stays, and so does any title if the new id has no number.
 */
function titleAfter(title: string, id: string, newId: string | undefined): string | undefined {
  const [number, newNumber] = [id, newId ?? ""].map((own) => /#(\d+)$/.exec(own)?.[1]);
  const isNumbered = number && newNumber && title.endsWith(` #${number}`);
  return isNumbered ? numberedTitle(title, Number(newNumber)) : undefined;
}

/** The name of a block of this package. */
export function ownBlockOf(reference = ""): string {
  const { packageName, blockName } = parseBlockResourceName(reference);
  return packageName === SELF_PACKAGE_NAME ? blockName : "";
}

function referenceTo(name: string | undefined): string | undefined {
  return name === undefined ? undefined : makeBlockResourceName(SELF_PACKAGE_NAME, name);
}

function rewriteManifests(files: Files, names: Renames, rewrite: Rewrite): void {
  for (const path of files.keys()) {
    // An iterator of keys is used up after one pass, so each file needs a fresh one.
    if (/\.zv\.ya?ml$/.test(path)) rewriteFile(files, path, names.keys(), rewrite);
  }
}

function rewriteFile(files: Files, path: string, terms: Iterable<string>, rewrite: Rewrite): void {
  const text = files.get(path);
  if (text !== undefined) files.set(path, rewriteManifest(text, terms, rewrite));
}

function movePaths(files: Files, pathAfter: (path: string) => string): void {
  // All pairs are collected before the map is emptied, so two files can swap paths. If two end up
  // with one path, the later text wins.
  const moved = Array.from(files, ([path, text]) => [pathAfter(path), text] as const);
  files.clear();
  for (const [path, text] of moved) files.set(path, text);
}

type Json = Readonly<Record<string, unknown>>;

function rewriteJson(files: Files, path: string, names: Renames, change: (data: Json) => Json): void {
  const text = files.get(path) ?? "";
  if (!mayHoldOneOf([...names.keys()], text)) return;
  const data = tryParseJson(text);
  if (!isRecord(data)) return;
  const changed = change(data);
  // Without this, a file in which a name merely occurs somewhere would lose its own formatting.
  if (equalData(changed, data)) return;
  files.set(path, JSON.stringify(changed, undefined, 2) + (text.endsWith("\n") ? "\n" : ""));
}

/**
 * Entries keep their order. Should a new name already be a key, the two become one entry and the
 * later value stays, so new names have to be free.
 */
function withKeys(record: Json, names: Renames): Json {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [names.get(key) ?? key, value]));
}
