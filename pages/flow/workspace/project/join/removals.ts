/*
 * Settles what one side of a project has removed while the other still has it, by changing the
 * files of both in place. What the other one has edited returns to the side as base had it, so the
 * edits remain a change of the other one alone. Of the rest, nodes and comments are taken out of
 * the other's files, while folders there are set back to base. Folders come first, then nodes and
 * comments of the manifests that are left, and handles last, because they are read from the texts
 * that the earlier steps have written.
 */
import { equalData } from "#/base/equality";
import { folderIndex } from "#/base/folder-index";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { noop } from "#/base/noop";
import { posixPath } from "#/base/posix-path";
import { fieldsOf, listOf } from "#/base/read-fields";
import { layoutPathOf, parseManifestPath } from "../../../model/identifiers";
import { readYaml } from "../../../model/yaml/yaml-text";
import { areSame, belongingsOf, restore } from "./belongings";
import { removeLinksFrom } from "./handle-links";
import { changedHandleLists, type HandleList, readList } from "./handles";
import { joinParts, saysMore } from "./join-parts";
import type { ProjectReader } from "./project-reader";
import { withoutNodes } from "./without-entries";
import type { YamlPart } from "./yaml-part";
import { unlessBroken } from "./yaml-values";

type Texts = ReadonlyMap<string, string>;
type Files = Map<string, string>;
type Json = Readonly<Record<string, unknown>>;

/**
 * Base is only read, while side and other are written to. Nothing is handed back except through
 * the two callbacks.
 */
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
  const paths = [...base.keys()].filter((path) => parseManifestPath(path) && other.has(path));
  settleFolders(
    options,
    paths.filter((path) => !side.has(path)),
  );
  // Asked anew after the folders are settled, so that manifests which have just come back count as
  // left.
  const left = paths.filter((path) => side.has(path));
  for (const path of left) {
    // An unchanged manifest can't have lost a node. Comments stand in the layout beside it, so
    // they are looked at in any case.
    if (side.get(path) !== base.get(path)) settleNodes(options, path);
    settleComments(options, path);
  }
  settleHandles(options, left);
}

function settleFolders(options: RemovalOptions, manifestPaths: readonly string[]): void {
  if (manifestPaths.length === 0) return;
  // The paths are indexed once for all manifests, but the texts are read when a folder's turn
  // comes, with what was written until then.
  const [before, present] = [options.base, options.other].map((files) => {
    const pathsIn = folderIndex(files.keys());
    return (folder: string) => new Map(pathsIn(folder).map((path) => [path, files.get(path)!]));
  });
  for (const path of manifestPaths) {
    const folder = posixPath.dirname(path);
    settleFolder(options, path, before!(folder), present!(folder));
  }
}

/** `before` and `present` hold the files of its folder. */
function settleFolder(
  { base, side, other, reader, tell, onRemoved }: RemovalOptions,
  manifestPath: string,
  before: Texts,
  present: Texts,
): void {
  const edited = [...present].filter(([path, text]) => text !== base.get(path));
  // What counts as an edit depends on the kind of file: titles and contents of comments in JSON,
  // the data in YAML, every character elsewhere. A node that was only moved in a layout, or a YAML
  // file with other spacing, is therefore no edit. A file that base doesn't have is compared with
  // an empty text.
  const says = (path: string, text: string | undefined = "") =>
    path.endsWith(".json") ? commentsOf(text) : path.endsWith(".yaml") ? tryParseYaml(text) : text;
  const text = base.get(manifestPath)!;
  if (
    edited.every(([path, own]) => equalData(says(path, own), says(path, base.get(path)))) &&
    areSame(belongingsOf(base, manifestPath, text, reader), belongingsOf(other, manifestPath, text, reader))
  ) {
    if (edited.length > 0) onRemoved({ manifestPath, before, arranged: new Map([...before, ...edited]) });
    // Takes the mere rearrangement back, so that the other one differs from base in none of these
    // files and the removal stands alone.
    for (const [path] of edited) {
      const own = base.get(path);
      if (own === undefined) other.delete(path);
      else other.set(path, own);
    }
    return;
  }
  onRemoved({ manifestPath, before });
  // Files that the side still has under this folder keep their text. The others return as in base,
  // without the edits, which are still in the other one's files.
  for (const [path, own] of before) if (!side.has(path)) side.set(path, own);
  restore(side, belongingsOf(base, manifestPath, text, reader));
  tell(manifestPath, []);
}

function settleNodes({ base, side, other, reader, tell }: RemovalOptions, path: string): void {
  const [former, left, present] = [base, side, other].map((files) => reader.nodesOf(files.get(path)));
  if (!former || !left || !present) return;
  const gone = [...former].filter(([id]) => !left.has(id) && present.has(id));
  if (gone.length === 0) return;
  // A change of links alone is no edit, and neither is another place in the layout.
  const isEdited = ([id, { lines }]: (typeof gone)[number]) =>
    !equalData(ownData(lines.text), ownData(present.get(id)!.lines.text)) ||
    !areSame(belongingsOf(base, path, lines.text, reader), belongingsOf(other, path, lines.text, reader));
  const edited = new Map(gone.filter(isEdited));
  const unedited = new Set(gone.filter(([id]) => !edited.has(id)).map(([id]) => id));
  if (unedited.size > 0) {
    other.set(path, withoutNodes(reader.manifest(other.get(path)!), unedited).lines.text);
    changeLayout(other, path, "nodes", (nodes) => without(nodes, unedited));
  }
  if (edited.size === 0) return;

  // As if somebody had just added them, with their links.
  const whole = reader.manifest(base.get(path)!);
  // The step from rest to whole is just the return of the edited nodes. Say base has a, b and c,
  // the side has removed b and c, and only b was edited: rest is a and c, whole is a, b and c, so
  // b is what gets added. As c is in both, it stays removed.
  const rest = withoutNodes(whole, new Set(edited.keys()));
  const joined = unlessBroken(() => joinParts(rest, reader.manifest(side.get(path)!), whole, [], noop));
  if (!joined) return;
  side.set(path, joined.lines.text);
  const looks = reader.looks(base, path, "nodes");
  // A node without a look in base gets undefined here, which JSON.stringify leaves out.
  changeLayout(side, path, "nodes", (nodes) => ({
    ...nodes,
    ...Object.fromEntries([...edited.keys()].map((id) => [id, looks[id]])),
  }));
  for (const [id, { lines }] of edited) {
    restore(side, belongingsOf(base, path, lines.text, reader));
    tell(path, ["nodes", id]);
  }
}

/** A handle that somebody else has edited stays. */
function settleHandles(
  { base, side, other, reader }: RemovalOptions,
  manifestPaths: readonly string[],
): void {
  const removed = new Map<HandleList, ReadonlySet<string>>();
  const sides = { base, ours: side, theirs: other };
  for (const list of manifestPaths.flatMap((path) => changedHandleLists(sides, path, reader))) {
    const [former, left, present] = [base, side, other].map((files) => readList(files, list, reader));
    // Where the comparison gives no answer, the handle counts as edited and its links stay.
    const isEdited = (part: YamlPart, before: YamlPart) => unlessBroken(() => saysMore(part, before)) ?? true;
    const gone = [...former!].filter(
      ([name, part]) => !left!.has(name) && present!.has(name) && !isEdited(present!.get(name)!, part),
    );
    if (gone.length > 0) removed.set(list, new Set(gone.map(([name]) => name)));
  }
  // Only now is anything written, after all lists have been compared in the same state.
  if (removed.size > 0) removeLinksFrom(other, removed, reader);
}

function settleComments({ base, side, other, reader, tell }: RemovalOptions, path: string): void {
  const [former, left, present] = [base, side, other].map((files) =>
    reader.looks(files, path, "commentNodes"),
  );
  const gone = Object.entries(former!).filter(
    ([id]) => !Object.hasOwn(left!, id) && Object.hasOwn(present!, id),
  );
  if (gone.length === 0) return;
  const belongingsIn = (files: Texts, comment: unknown) =>
    belongingsOf(files, path, JSON.stringify(comment), reader);
  const isEdited = ([id, comment]: (typeof gone)[number]) =>
    !equalData(textsOf(comment), textsOf(present![id])) ||
    !areSame(belongingsIn(base, comment), belongingsIn(other, comment));
  // These hold the comments as base had them, not as edited.
  const edited = new Map(gone.filter(isEdited));
  const unedited = new Set(gone.filter(([id]) => !edited.has(id)).map(([id]) => id));
  if (unedited.size > 0) changeLayout(other, path, "commentNodes", (comments) => without(comments, unedited));
  if (edited.size === 0) return;
  changeLayout(side, path, "commentNodes", (comments) => ({ ...comments, ...Object.fromEntries(edited) }));
  for (const [id, comment] of edited) {
    restore(side, belongingsIn(base, comment));
    tell(layoutPathOf(path), ["commentNodes", id]);
  }
}

/** What a node says itself. Its links come and go with others. */
function ownData(text: string): unknown {
  // A link that has nothing left but its handle is dropped: x with only a from_node disappears,
  // while x with a value as well stays and is compared by that value. So a node doesn't count as
  // edited because a neighbour went away.
  const withoutLinks = (links: unknown) =>
    listOf(links)
      .map((link) => ({ ...fieldsOf(link), from_node: undefined, from_flow: undefined }))
      .filter((link) => Object.values(link).filter((value) => value !== undefined).length > 1);
  // The text of a node is an entry cut out of a list, so it parses as a list of one.
  const node = fieldsOf(listOf(tryParseYaml(text))[0]);
  const slots = listOf(node["slots"]).map((slot) => ({
    ...fieldsOf(slot),
    inputs_from: withoutLinks(fieldsOf(slot)["inputs_from"]),
  }));
  return { ...node, slots, inputs_from: withoutLinks(node["inputs_from"]) };
}

/**
 * A broken text stands for itself, so two of them are equal only when they match to the letter.
 */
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

/**
 * Puts a new shelf into the layout and keeps its other fields. A missing or empty layout is begun
 * with this shelf; one that holds no record is left as it is. The change has to answer a new
 * record instead of altering the one it gets.
 */
function changeLayout(
  files: Files,
  manifestPath: string,
  shelf: string,
  change: (entries: Json) => Json,
): void {
  const text = files.get(layoutPathOf(manifestPath));
  const layout = tryParseJson(text || "{}");
  if (!isRecord(layout)) return;
  const entries = change(fieldsOf(layout[shelf]));
  files.set(layoutPathOf(manifestPath), JSON.stringify({ ...layout, [shelf]: entries }, undefined, 2));
}
