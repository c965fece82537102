import {
  manifestPath as manifestPathOf,
  parseBlockResourceName,
  parseManifestPath,
  SELF_PACKAGE_NAME,
  slotflowNameOf,
} from "../../../model/identifiers";
import { likeness } from "./likeness";
import type { Namespace } from "./namespaces";
import type { ProjectReader } from "./project-reader";
import { type Mention, rewriteManifest } from "./rewrite-manifest";
import type { Renames, Sides } from "./settle-names";
import { textIn, withoutEntries } from "./without-entries";
import type { YamlPart } from "./yaml-part";

type Files = Map<string, string>;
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
  const [former, ...present] = texts.map((text) => reader.nodesOf(text));
  const changed = [...(former ?? [])].filter(([id, part]) =>
    present.some((nodes) => nodes?.has(id) && !nodes.get(id)!.equals(part)),
  );
  const isBlock = ["task", "subflow"].includes(parseManifestPath(manifestPath)?.type ?? "");
  const lists: HandleList[] = [
    ...(isBlock ? listsOfBlocks : []).map((list) => ({ ...list, manifestPath })),
    ...changed.flatMap(([nodeId]) => listsOfNodes.map((list) => ({ ...list, manifestPath, nodeId }))),
  ];
  return lists.filter((list) => {
    const [base, ...others] = [sides.base, sides.ours, sides.theirs].map((files) =>
      readList(files, list, reader),
    );
    return others.some(
      (names) => names!.size !== base!.size || [...names!.keys()].some((name) => !base!.has(name)),
    );
  });
}

export function handles(list: HandleList, reader: ProjectReader): Namespace<YamlPart> {
  // Values and cases are what people have written. What a script takes is known to it by name.
  const holdsContent = ["values", "cases"].includes(list.keys.at(-1)!);
  return {
    read: (files) => readList(files, list, reader),
    // Nobody gives a handle such a name.
    likeness: (gone, come) =>
      /^(?:input|output|value|case|default)\d*$/.test(come.name)
        ? 0
        : likeness(gone.lines.text, come.lines.text, "handle"),
    isOne: (ours, theirs) => !holdsContent || ours.says(theirs),
    rename: (files, names) => renameHandles(files, list, names, reader),
  };
}

/** The handles of a list by name, without its groups. */
export function readList(
  files: Texts,
  { manifestPath, nodeId, keys }: HandleList,
  reader: ProjectReader,
): ReadonlyMap<string, YamlPart> {
  const text = files.get(manifestPath);
  let part: YamlPart | undefined;
  try {
    part =
      text === undefined
        ? undefined
        : nodeId === undefined
          ? reader.manifest(text)
          : reader.nodesOf(text)?.get(nodeId);
    const isThere = nodeId === undefined || part?.lines.text.includes(`${keys.at(-1)}:`);
    for (const key of isThere ? keys : [""]) part = part?.entries?.get(key);
    return new Map([...(part?.entries ?? [])].filter(([name]) => !name.startsWith("[")));
  } catch {
    return new Map();
  }
}

/** Gives handles other names, which all links to them and from them follow. */
function renameHandles(files: Files, list: HandleList, names: Renames, reader: ProjectReader): void {
  const { nodeId, keys, ends } = list;
  const definition = [...keys, "handle"].join(".");
  for (const { path, text, nodes, isInside } of usesOf(files, list, reader)) {
    const rewrite = ({ place, value, beside, ofNode }: Mention) => {
      const [key, parent, whole] = [place.at(-1), place.at(-2), place.join(".")];
      const isOfNode = nodes.has(ofNode("node_id") ?? "");
      const isMeant =
        (isInside && whole === definition) ||
        (nodeId !== undefined && isOfNode && place.slice(1).join(".") === definition) ||
        (ends.includes("input") &&
          ((isOfNode && (whole === "nodes.inputs_from.handle" || parent === "expressions")) ||
            (isInside && parent === "from_flow"))) ||
        (ends.includes("output") &&
          ((key === "output_handle" && nodes.has(beside("node_id") ?? "")) ||
            (isInside && whole === "outputs_from.handle")));
      return isMeant ? names.get(value) : undefined;
    };
    files.set(path, rewriteManifest(text, isInside ? [...nodes, ...names.keys()] : nodes, rewrite));
  }
}

/** Takes away the links from handles that are gone: what waits for them would never run. */
export function removeLinksFrom(
  files: Files,
  list: HandleList,
  names: ReadonlySet<string>,
  reader: ProjectReader,
): void {
  for (const { path, text, nodes, isInside } of usesOf(files, list, reader)) {
    const isGone = (entry: YamlPart, own: string) =>
      own === "from_node"
        ? list.ends.includes("output") &&
          nodes.has(textIn(entry, "node_id")) &&
          names.has(textIn(entry, "output_handle"))
        : own === "from_flow" &&
          isInside &&
          list.ends.includes("input") &&
          names.has(textIn(entry, "input_handle"));
    const manifest = reader.manifest(text);
    const changed = withoutEntries(manifest, [...names], isGone);
    if (changed !== manifest) files.set(path, changed.lines.text);
  }
}

interface Use {
  readonly path: string;
  readonly text: string;
  readonly nodes: ReadonlySet<string>;
  /** The handles are the ends of this very manifest. */
  readonly isInside: boolean;
}

/** The manifests in which links may name these handles, with the nodes that have them there. */
function usesOf(
  files: Texts,
  { manifestPath, nodeId, keys }: HandleList,
  reader: ProjectReader,
): readonly Use[] {
  const fillings =
    nodeId !== undefined && keys[0] === "slot" ? fillingsOf(files, manifestPath, nodeId, reader) : [];
  return [...files].flatMap(([path, text]) => {
    const isFilling = fillings.includes(path);
    if (!/\.zv\.ya?ml$/.test(path) || (nodeId !== undefined && path !== manifestPath && !isFilling))
      return [];
    const nodes =
      nodeId === undefined ? nodesWith(manifestPath, reader, text) : new Set(isFilling ? [] : [nodeId]);
    return { path, text, nodes, isInside: isFilling || (nodeId === undefined && path === manifestPath) };
  });
}

/** The slotflows that fill a slot of a block, wherever that is used: its handles are their ends. */
function fillingsOf(
  files: Texts,
  manifestPath: string,
  slotId: string,
  reader: ProjectReader,
): readonly string[] {
  const { packageDir = "" } = parseManifestPath(manifestPath) ?? {};
  return Array.from(files.values()).flatMap((text) => {
    if (!text.includes("slotflow")) return [];
    return Array.from(nodesWith(manifestPath, reader, text), (id) => {
      const slot = reader.nodesOf(text)!.get(id)!.entries?.get("slots")?.entries?.get(slotId);
      return manifestPathOf(packageDir, "slotflow", slotflowNameOf(slot ? textIn(slot, "slotflow") : ""));
    });
  });
}

/** The nodes that run a shared block. */
function nodesWith(manifestPath: string, reader: ProjectReader, text: string): ReadonlySet<string> {
  const { type = "", name = "" } = parseManifestPath(manifestPath) ?? {};
  const isMeant = (part: YamlPart) => {
    if (!part.lines.text.includes(name)) return false;
    const { packageName, blockName } = parseBlockResourceName(textIn(part, type));
    return packageName === SELF_PACKAGE_NAME && blockName === name;
  };
  const nodes = [...(text.includes(name) ? (reader.nodesOf(text) ?? []) : [])];
  return new Set(nodes.filter(([, part]) => isMeant(part)).map(([id]) => id));
}
