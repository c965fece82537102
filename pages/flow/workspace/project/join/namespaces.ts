import { equalData } from "#/base/equality";
import { tryParseJson } from "#/base/json";
import { isPathInside, posixPath } from "#/base/posix-path";
import { fieldsOf } from "#/base/read-fields";
import { layoutPathOf, type NamedManifestType, parseManifestPath } from "../../../model/identifiers";
import { areSame, belongingsOf } from "./belongings";
import { contentOf, likeness } from "./likeness";
import type { ProjectReader } from "./project-reader";
import {
  isTable,
  renameComments,
  renameManifests,
  renameNodes,
  renameScripts,
  renameTexts,
} from "./rename-things";
import type { NameRules, Renames } from "./settle-names";
import type { YamlPart } from "./yaml-part";

type Files = Map<string, string>;

/** Things of one kind in the files of a project, which have names. */
export interface Namespace<Thing> extends Pick<
  NameRules<Thing>,
  "content" | "likeness" | "isGiven" | "isAnother" | "isOne" | "cameBackApart"
> {
  readonly read: (files: Files) => ReadonlyMap<string, Thing>;
  readonly rename: (files: Files, names: Renames) => void;
}

/** New things may be called the same by chance. They are one when the same nodes name them. */
export type HaveSameUsers = (name: string) => boolean;

interface InFiles {
  readonly path: string;
  readonly files: Files;
}

export function folders(
  type: NamedManifestType,
  base: Files,
  reader: ProjectReader,
  haveSameUsers: HaveSameUsers,
): Namespace<InFiles> {
  const textOf = ({ files, path }: InFiles) => files.get(path)!;
  const textsIn = ({ files, path }: InFiles) =>
    [...files].filter(([own]) => isPathInside(own, posixPath.dirname(path)));
  const read = (files: Files): ReadonlyMap<string, InFiles> =>
    new Map(
      Array.from(files.keys()).flatMap((path) => {
        const place = parseManifestPath(path);
        return place?.type === type ? [[place.name, { path, files }]] : [];
      }),
    );
  /** Whoever has only begun something needs none beside that which somebody else has filled. */
  const isBeginningOf = (a: InFiles, b: InFiles) =>
    textsIn(a).every(([path]) => path === a.path || path === layoutPathOf(a.path)) &&
    Object.keys(reader.looks(a.files, a.path, "commentNodes")).length === 0 &&
    !reader.saysMore(textOf(a), textOf(b));
  const areOne = (a: InFiles, b: InFiles) =>
    haveCommonOrigin(a, b, reader) || isBeginningOf(a, b) || isBeginningOf(b, a);
  return {
    read,
    // Two may begin with the same text.
    content: (folder) => folder.path + textOf(folder),
    likeness(gone, come, edited = gone) {
      if ([gone, edited].some((former) => haveCommonOrigin(former, come, reader))) return 1;
      if ([gone, edited].some((former) => haveOneTitle(former, come))) return 0.9;
      const texts = [gone, come].map(textOf);
      const hasOwn = likenessOf(texts.map(ownTextIn)) > 0;
      return hasOwn ? Math.min(0.8, likenessOf(texts)) : 0;
    },
    isAnother: (before, now) =>
      textOf(before) !== textOf(now) &&
      !haveCommonOrigin(before, now, reader) &&
      likenessOf([before, now].map((folder) => valuesIn(textOf(folder)))) === 0,
    isOne: (ours, theirs, name) =>
      type === "slotflow"
        ? haveSameUsers(name)
        : equalData(textsIn(ours), textsIn(theirs)) || areOne(ours, theirs),
    // Two copies of something that is there are two.
    cameBackApart: (ours, theirs) =>
      (haveCommonOrigin(ours, theirs, reader) || (haveOneTitle(ours, theirs) && areOne(ours, theirs))) &&
      ![...read(base).values()].some(
        (former) => haveCommonOrigin(former, ours, reader) || haveOneTitle(former, ours),
      ),
    rename: (files, names) => renameManifests(files, type, names),
  };
}

/** Without the keys that all manifests have. */
const valuesIn = (manifest: string): string => manifest.replaceAll(/^.*:\s*(?:\[\])?$/gm, "");

/** Without what new nodes begin with, too: that alone makes no two flows one. */
const ownTextIn = (manifest: string): string =>
  valuesIn(manifest).replaceAll(/^.*(?:#\d|\b(?:icon|default_width): |\bname: (?:python|nodejs)$).*$/gm, "");

/** How much of the smaller one is in the other. */
const likenessOf = ([manifest, other]: readonly string[]): number =>
  likeness(manifest!, other!, "node_id", Math.min);

function haveOneTitle(...folders: readonly InFiles[]): boolean {
  const [title, other] = folders.map(({ files, path }) => /^title:[ \t]*(\S.*)/m.exec(files.get(path)!)?.[1]);
  return title !== undefined && title === other;
}

/**
 * No two comments are ever called the same, and hardly ever do two like nodes stand in the same place, or below the same
 * title.
 */
function haveCommonOrigin(a: InFiles, b: InFiles, reader: ProjectReader): boolean {
  const looks = (shelf: "nodes" | "commentNodes") =>
    [a, b].map(({ files, path }) => reader.looks(files, path, shelf)) as [Json, Json];
  const [comments, others] = looks("commentNodes");
  if (Object.keys(comments).some((id) => Object.hasOwn(others, id))) return true;
  const [places, otherPlaces] = looks("nodes");
  const [own, other] = [a, b].map(({ files, path }) => reader.nodesOf(files.get(path)));
  const isTitledAlike = haveOneTitle(a, b);
  return [...(own ?? [])].some(([id, node]) => {
    const same = other?.get(id);
    if (!same) return false;
    if (haveSamePlace(places[id], otherPlaces[id]) && isChosen(places[id])) return true;
    return (
      node.says(same) && (haveSamePlace(places[id], otherPlaces[id]) || (isTitledAlike && isNamed(id, node)))
    );
  });
}

function haveSamePlace(a: unknown, b: unknown): boolean {
  const place = fieldsOf(a)["rfNode"];
  return place !== undefined && equalData(place, fieldsOf(b)["rfNode"]);
}

/** Nodes that nobody has placed begin in a row along the top. */
function isChosen(look: unknown): boolean {
  return fieldsOf(fieldsOf(fieldsOf(look)["rfNode"])["position"])["y"] !== 0;
}

type Json = Readonly<Record<string, unknown>>;

const titleOf = (node: YamlPart): string => node.entries?.get("title")?.content ?? "";

/** Whether a node has its id or its title from people. */
const isNamed = (id: string, node: YamlPart): boolean => !id.includes("#") || !/^$|#\d+$/.test(titleOf(node));

interface Node extends InFiles {
  readonly id: string;
  readonly part: YamlPart;
}

/** `cameBack` tells that both sides have brought the whole flow back, which somebody had removed. */
export function nodes(path: string, reader: ProjectReader, cameBack: boolean): Namespace<Node> {
  const lookOf = ({ id, files }: Node) => reader.looks(files, path, "nodes")[id];
  const belongings = ({ files, part }: Node) => belongingsOf(files, path, part.lines.text, reader);
  const saysTheSame = (ours: Node, theirs: Node) =>
    ours.part.says(theirs.part) && areSame(belongings(ours), belongings(theirs));
  /** Somebody had removed a node that two others have edited. */
  const cameBackToBoth = (ours: Node, theirs: Node) => {
    const isNumbered = ours.id.includes("#");
    if (!haveSamePlace(lookOf(ours), lookOf(theirs))) {
      return cameBack && (!isNumbered || saysTheSame(ours, theirs));
    }
    const titles = [ours, theirs].map(({ part }) => titleOf(part));
    return cameBack || !isNumbered || (isNamed(ours.id, ours.part) && titles[0] === titles[1]);
  };
  return {
    read: (files) =>
      new Map(
        Array.from(reader.nodesOf(files.get(path)) ?? [], ([id, part]) => [id, { id, part, path, files }]),
      ),
    // People give names without numbers: one with a number is new.
    isGiven: (id) => !id.includes("#"),
    content: ({ part }) => contentOf(valuesIn(part.lines.text)),
    likeness: (gone, come) => likeness(valuesIn(gone.part.lines.text), valuesIn(come.part.lines.text)),
    isOne: (ours, theirs) =>
      cameBackToBoth(ours, theirs) || (equalData(lookOf(ours), lookOf(theirs)) && saysTheSame(ours, theirs)),
    rename: (files, names) => renameNodes(files, path, names),
  };
}

export function comments(manifestPath: string, reader: ProjectReader): Namespace<unknown> {
  return {
    read: (files) => new Map(Object.entries(reader.looks(files, manifestPath, "commentNodes"))),
    isOne: (ours, theirs) => equalData(ours, theirs) || haveSamePlace(ours, theirs),
    rename: (files, names) => renameComments(files, layoutPathOf(manifestPath), names),
  };
}

/** The scripts of a flow's nodes. */
export function scripts(manifestPath: string, haveSameUsers: HaveSameUsers): Namespace<string> {
  const folder = posixPath.join(posixPath.dirname(manifestPath), "scriptlets");
  return {
    read: (files) => new Map([...files].filter(([path]) => isPathInside(path, folder))),
    isOne: (_ours, _theirs, path) => haveSameUsers(posixPath.basename(path)),
    rename: (files, names) => renameScripts(files, manifestPath, names),
  };
}

/** What a package says in each language, by its keys. */
export function translations(haveSameUsers: HaveSameUsers): Namespace<readonly unknown[]> {
  return {
    read(files) {
      const texts = new Map<string, unknown[]>();
      for (const [path, text] of files) {
        if (!isTable(path)) continue;
        for (const [key, value] of Object.entries(fieldsOf(tryParseJson(text)))) {
          texts.set(key, [...(texts.get(key) ?? []), [path, value]]);
        }
      }
      return texts;
    },
    content: (texts) => JSON.stringify(texts),
    isOne: (_ours, _theirs, key) => haveSameUsers(`%${key}%`),
    rename: renameTexts,
  };
}
