import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { noop } from "#/base/noop";
import { isPathInside, posixPath } from "#/base/posix-path";
import { fieldsOf, listOf } from "#/base/read-fields";
import { parseManifestPath } from "../../../model/identifiers";
import { readYaml } from "../../../model/manifest/yaml-text";
import { areSame, belongingsOf, restore } from "./belongings";
import { changedHandleLists, readList, removeLinksFrom } from "./handles";
import { joinParts, saysMore } from "./join-parts";
import type { ProjectReader } from "./project-reader";
import { layoutOf } from "./rename-things";
import { withoutNodes } from "./without-entries";

type Texts = ReadonlyMap<string, string>;
type Files = Map<string, string>;
type Json = Readonly<Record<string, unknown>>;

interface RemovalOptions {
  readonly base: Texts;
  /** Who has removed something. */
  readonly side: Files;
  readonly other: Files;
  readonly reader: ProjectReader;
  /** Hears of what comes back. */
  readonly tell: (path: string, place: readonly string[]) => void;
  /** Hears of flows and blocks that the other one has changed since, whether they come back or not. */
  readonly onRemoved: (folder: RemovedFolder) => void;
}

/** A flow or block that one had removed and the other one had changed. */
export interface RemovedFolder {
  readonly manifestPath: string;
  /** Its files as both knew them. */
  readonly before: Texts;
  /** The same with the places where the other one had put its nodes, when that was all: then it stays away. */
  readonly arranged?: Texts;
}

/**
 * One side has removed flows, blocks, nodes or comments that the other one still has. What that one has edited since comes
 * back, with all that belongs to it. The rest goes there too, with all links to it.
 */
export function settleRemovals(options: RemovalOptions): void {
  const { base, side, other } = options;
  for (const path of base.keys()) {
    if (!parseManifestPath(path) || !other.has(path)) continue;
    if (!side.has(path)) settleFolder(options, path);
    else if (side.get(path) !== base.get(path)) settleNodes(options, path);
    if (!side.has(path)) continue;
    settleComments(options, path);
    settleHandles(options, path);
  }
}

function settleFolder({ base, side, other, tell, onRemoved }: RemovalOptions, manifestPath: string): void {
  const folder = posixPath.dirname(manifestPath);
  const former = [...base].filter(([path]) => isPathInside(path, folder));
  const edited = [...other].filter(([path, text]) => isPathInside(path, folder) && text !== base.get(path));
  const says = (path: string, text: string | undefined = "") =>
    path.endsWith(".json") ? commentsOf(text) : path.endsWith(".yaml") ? tryParseYaml(text) : text;
  const text = base.get(manifestPath)!;
  const before = new Map(former);
  if (
    edited.every(([path, own]) => equalData(says(path, own), says(path, base.get(path)))) &&
    areSame(belongingsOf(base, manifestPath, text), belongingsOf(other, manifestPath, text))
  ) {
    if (edited.length > 0) onRemoved({ manifestPath, before, arranged: new Map([...before, ...edited]) });
    for (const [path] of edited) {
      const own = base.get(path);
      if (own === undefined) other.delete(path);
      else other.set(path, own);
    }
    return;
  }
  onRemoved({ manifestPath, before });
  for (const [path, own] of former) if (!side.has(path)) side.set(path, own);
  restore(side, belongingsOf(base, manifestPath, text));
  tell(manifestPath, []);
}

function settleNodes({ base, side, other, reader, tell }: RemovalOptions, path: string): void {
  const [former, left, present] = [base, side, other].map((files) => reader.nodesOf(files.get(path)));
  if (!former || !left || !present) return;
  const gone = [...former].filter(([id]) => !left.has(id) && present.has(id));
  if (gone.length === 0) return;
  const isEdited = ([id, { lines }]: (typeof gone)[number]) =>
    !equalData(ownData(lines.text), ownData(present.get(id)!.lines.text)) ||
    !areSame(belongingsOf(base, path, lines.text), belongingsOf(other, path, lines.text));
  const edited = new Map(gone.filter(isEdited));
  const unedited = new Set(gone.filter(([id]) => !edited.has(id)).map(([id]) => id));
  if (unedited.size > 0) {
    other.set(path, withoutNodes(reader.manifest(other.get(path)!), unedited).lines.text);
    changeLayout(other, path, "nodes", (nodes) => without(nodes, unedited));
  }
  if (edited.size === 0) return;

  // As if somebody had just added them, with their links.
  const whole = reader.manifest(base.get(path)!);
  const rest = withoutNodes(whole, new Set(edited.keys()));
  side.set(path, joinParts(rest, reader.manifest(side.get(path)!), whole, [], noop)!.lines.text);
  const looks = reader.looks(base, path, "nodes");
  changeLayout(side, path, "nodes", (nodes) => ({
    ...nodes,
    ...Object.fromEntries([...edited.keys()].map((id) => [id, looks[id]])),
  }));
  for (const [id, { lines }] of edited) {
    restore(side, belongingsOf(base, path, lines.text));
    tell(path, ["nodes", id]);
  }
}

/** A handle that somebody else has edited stays. */
function settleHandles({ base, side, other, reader }: RemovalOptions, path: string): void {
  for (const list of changedHandleLists({ base, ours: side, theirs: other }, path, reader)) {
    const [former, left, present] = [base, side, other].map((files) => readList(files, list, reader));
    const gone = [...former!].filter(
      ([name, part]) => !left!.has(name) && present!.has(name) && !saysMore(present!.get(name)!, part),
    );
    if (gone.length > 0) removeLinksFrom(other, list, new Set(gone.map(([name]) => name)), reader);
  }
}

function settleComments({ base, side, other, reader, tell }: RemovalOptions, path: string): void {
  const [former, left, present] = [base, side, other].map((files) =>
    reader.looks(files, path, "commentNodes"),
  );
  for (const [id, comment] of Object.entries(former!)) {
    if (Object.hasOwn(left!, id) || !Object.hasOwn(present!, id)) continue;
    const text = JSON.stringify(comment);
    const isEdited =
      !equalData(textsOf(comment), textsOf(present![id])) ||
      !areSame(belongingsOf(base, path, text), belongingsOf(other, path, text));
    if (isEdited) {
      changeLayout(side, path, "commentNodes", (comments) => ({ ...comments, [id]: comment }));
      restore(side, belongingsOf(base, path, text));
      tell(layoutOf(path), ["commentNodes", id]);
    } else changeLayout(other, path, "commentNodes", (comments) => without(comments, new Set([id])));
  }
}

/** What a node says itself. Its links come and go with others. */
function ownData(text: string): unknown {
  const withoutLinks = (links: unknown) =>
    listOf(links)
      .map((link) => ({ ...fieldsOf(link), from_node: undefined, from_flow: undefined }))
      .filter((link) => Object.values(link).filter((value) => value !== undefined).length > 1);
  const node = fieldsOf(listOf(tryParseYaml(text))[0]);
  const slots = listOf(node["slots"]).map((slot) => ({
    ...fieldsOf(slot),
    inputs_from: withoutLinks(fieldsOf(slot)["inputs_from"]),
  }));
  return { ...node, slots, inputs_from: withoutLinks(node["inputs_from"]) };
}

function tryParseYaml(text: string): unknown {
  try {
    return readYaml(text);
  } catch {
    return text;
  }
}

function textsOf(comment: unknown): unknown {
  const { title, content } = fieldsOf(comment);
  return { title, content };
}

function commentsOf(layout: string): unknown {
  const comments = fieldsOf(fieldsOf(tryParseJson(layout))["commentNodes"]);
  return Object.fromEntries(Object.entries(comments).map(([id, comment]) => [id, textsOf(comment)]));
}

function without(entries: Json, keys: ReadonlySet<string>): Json {
  return Object.fromEntries(Object.entries(entries).filter(([key]) => !keys.has(key)));
}

function changeLayout(
  files: Files,
  manifestPath: string,
  shelf: string,
  change: (entries: Json) => Json,
): void {
  const text = files.get(layoutOf(manifestPath));
  const layout = tryParseJson(text || "{}");
  if (!isRecord(layout)) return;
  const entries = change(fieldsOf(layout[shelf]));
  files.set(layoutOf(manifestPath), JSON.stringify({ ...layout, [shelf]: entries }, undefined, 2));
}
