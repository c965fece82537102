/*
 * Finds the lists of handles that changed between a base and two sides, and tells how the handles
 * in such a list are read, compared and recognized. A HandleList is only an address, so readList
 * can look up the same list in the files of each side.
 */
import { parseManifestPath } from "../../../model/identifiers";
import { contentOf, likeness } from "./likeness";
import type { Namespace } from "./namespaces";
import type { ProjectReader } from "./project-reader";
import type { Sides } from "./settle-names";
import type { YamlPart } from "./yaml-part";
import { unlessBroken } from "./yaml-values";

type Texts = ReadonlyMap<string, string>;
type Ends = readonly ("input" | "output")[];

/** The handles of a node, or of a shared block. */
export interface HandleList {
  readonly manifestPath: string;
  readonly nodeId?: string;
  /** The keys that lead to the list from there. */
  readonly keys: readonly string[];
  readonly ends: Ends;
}

/**
 * The ends decide later which links can name a handle of the list.
 */
const listsOfBlocks: readonly Pick<HandleList, "keys" | "ends">[] = [
  { keys: ["inputs_def"], ends: ["input"] },
  { keys: ["outputs_def"], ends: ["output"] },
];
const listsOfNodes = [
  ...listsOfBlocks,
  ...["task", "slot"].flatMap((key) =>
    listsOfBlocks.map(({ keys, ends }) => ({ keys: [key, ...keys], ends })),
  ),
  { keys: ["conditions", "cases"], ends: ["output"] as const },
  { keys: ["values"], ends: ["input", "output"] as const },
];

/** Lists in which some handles have come or gone on one side. */
export function changedHandleLists(
  sides: Sides<Texts>,
  manifestPath: string,
  reader: ProjectReader,
): readonly HandleList[] {
  const texts = [sides.base, sides.ours, sides.theirs].map((files) => files.get(manifestPath));
  // Equal texts, or a manifest that none of the three has, spare the reading of nodes.
  if (texts.every((text) => text === texts[0])) return [];
  const [former, ...present] = texts.map((text) => reader.nodesOf(text));
  // Only nodes that the base had count: in a new node no handle has a former name.
  const changed = [...(former ?? [])].filter(([id, part]) =>
    present.some((nodes) => nodes?.has(id) && !nodes.get(id)!.equals(part)),
  );
  const isBlock = ["task", "subflow"].includes(parseManifestPath(manifestPath)?.type ?? "");
  const lists: HandleList[] = [
    ...(isBlock ? listsOfBlocks : []).map((list) => ({ ...list, manifestPath })),
    ...changed.flatMap(([nodeId]) => listsOfNodes.map((list) => ({ ...list, manifestPath, nodeId }))),
  ];
  // Compares names, not contents. If cups becomes mugs the size stays 1, but mugs isn't in the
  // base, so the list counts.
  return lists.filter((list) => {
    const [base, ...others] = [sides.base, sides.ours, sides.theirs].map((files) =>
      readList(files, list, reader),
    );
    return others.some(
      (names) => names!.size !== base!.size || [...names!.keys()].some((name) => !base!.has(name)),
    );
  });
}

export function handles(list: HandleList, reader: ProjectReader): Omit<Namespace<YamlPart>, "rename"> {
  // Values and cases are what people have written. What a script takes is known to it by name.
  const holdsContent = ["values", "cases"].includes(list.keys.at(-1)!);
  return {
    read: (files) => readList(files, list, reader),
    // Nobody gives a handle such a name.
    isGiven: (name) => !/^(?:input|output|value|case|default)\d*$/.test(name),
    content: ({ lines }) => contentOf(lines.text, "handle"),
    likeness: (gone, come) => likeness(gone.lines.text, come.lines.text, "handle"),
    // A value of 1 and a value of 2 under the same new name are two handles, while an input that
    // both define under one name is one, even if its fields differ.
    isOne: (ours, theirs) => !holdsContent || ours.says(theirs),
  };
}

/** The handles of a list by name, without its groups. */
export function readList(
  files: Texts,
  { manifestPath, nodeId, keys }: HandleList,
  reader: ProjectReader,
): ReadonlyMap<string, YamlPart> {
  // A missing file, node or list ends as an empty map, so that callers can compare sizes without a
  // check.
  const text = files.get(manifestPath);
  const entries = unlessBroken(() => {
    if (text === undefined) return undefined;
    let part = nodeId === undefined ? reader.manifest(text) : reader.nodesOf(text)?.get(nodeId);
    // Looks for the last key in the plain text first, which spares going into the entries of the
    // many nodes without such a list.
    const isThere = nodeId === undefined || part?.lines.text.includes(`${keys.at(-1)}:`);
    for (const key of isThere ? keys : [""]) part = part?.entries?.get(key);
    return part?.entries;
  });
  return new Map([...(entries ?? [])].filter(([name]) => !name.startsWith("[")));
}
