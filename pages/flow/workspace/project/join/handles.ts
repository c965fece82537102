import { parseBlockResourceName, parseManifestPath, SELF_PACKAGE_NAME } from "../../../model/identifiers";
import { likeness } from "./likeness";
import type { ManifestReader } from "./manifest-reader";
import type { Namespace } from "./namespaces";
import { type Mention, rewriteManifest } from "./rewrite-manifest";
import type { Renames, Sides } from "./settle-names";
import type { YamlPart } from "./yaml-part";

type Files = Map<string, string>;
type Ends = readonly ("input" | "output")[];

/** The handles of a node, or of a shared block. */
interface HandleList {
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
  sides: Sides<Files>,
  manifestPath: string,
  manifests: ManifestReader,
): readonly HandleList[] {
  const texts = [sides.base, sides.ours, sides.theirs].map((files) => files.get(manifestPath));
  const [former, ...present] = texts.map((text) => manifests.nodesOf(text));
  const changed = [...(former ?? [])].filter(([id, part]) =>
    present.some((nodes) => nodes?.has(id) && !nodes.get(id)!.equals(part)),
  );
  const lists: HandleList[] = [
    ...listsOfBlocks.map((list) => ({ ...list, manifestPath })),
    ...changed.flatMap(([nodeId]) => listsOfNodes.map((list) => ({ ...list, manifestPath, nodeId }))),
  ];
  return lists.filter((list) => {
    const [base, ...others] = [sides.base, sides.ours, sides.theirs].map((files) =>
      readList(files, list, manifests),
    );
    return others.some(
      (names) => names!.size !== base!.size || [...names!.keys()].some((name) => !base!.has(name)),
    );
  });
}

export function handles(list: HandleList, manifests: ManifestReader): Namespace<YamlPart> {
  // Values and cases are what people have written. What a script takes is known to it by name.
  const holdsContent = ["values", "cases"].includes(list.keys.at(-1)!);
  return {
    read: (files) => readList(files, list, manifests),
    // Nobody gives a handle such a name.
    likeness: (gone, come) =>
      /^(?:input|output|value|case|default)\d*$/.test(come.name)
        ? 0
        : likeness(gone.lines.text, come.lines.text, "handle"),
    isOne: (ours, theirs) => !holdsContent || ours.says(theirs),
    rename: (files, names) => renameHandles(files, list, names, manifests),
  };
}

function readList(
  files: Files,
  { manifestPath, nodeId, keys }: HandleList,
  manifests: ManifestReader,
): ReadonlyMap<string, YamlPart> {
  const text = files.get(manifestPath);
  let part: YamlPart | undefined;
  try {
    part =
      text === undefined
        ? undefined
        : nodeId === undefined
          ? manifests.read(text)
          : manifests.nodesOf(text)?.get(nodeId);
    for (const key of part?.lines.text.includes(`${keys.at(-1)}:`) ? keys : [""])
      part = part?.entries?.get(key);
    return new Map([...(part?.entries ?? [])].filter(([name]) => !name.startsWith("[")));
  } catch {
    return new Map();
  }
}

/** Gives handles other names, which all links to them and from them follow. */
function renameHandles(files: Files, list: HandleList, names: Renames, manifests: ManifestReader): void {
  const { manifestPath, nodeId, keys, ends } = list;
  const definition = [...keys, "handle"].join(".");
  for (const [path, text] of files) {
    const isOwn = path === manifestPath;
    if (!/\.zv\.ya?ml$/.test(path) || (nodeId !== undefined && !isOwn)) continue;
    const nodes = nodeId === undefined ? nodesWith(manifestPath, manifests, text) : new Set([nodeId]);
    const isInside = isOwn && nodeId === undefined;
    const rewrite = ({ place, value, beside, ofNode }: Mention) => {
      const [key, parent, whole] = [place.at(-1), place.at(-2), place.join(".")];
      const isOfNode = nodes.has(ofNode("node_id") ?? "");
      const isMeant =
        (isInside && whole === definition) ||
        (nodeId !== undefined && isOfNode && place.slice(1).join(".") === definition) ||
        (ends.includes("input") &&
          ((isOfNode && (whole.endsWith("nodes.inputs_from.handle") || parent === "expressions")) ||
            (isInside && parent === "from_flow"))) ||
        (ends.includes("output") &&
          ((key === "output_handle" && nodes.has(beside("node_id") ?? "")) ||
            (isInside && whole === "outputs_from.handle")));
      return isMeant ? names.get(value) : undefined;
    };
    files.set(path, rewriteManifest(text, isInside ? [...nodes, ...names.keys()] : nodes, rewrite));
  }
}

/** The nodes that run a shared block. */
function nodesWith(manifestPath: string, manifests: ManifestReader, text: string): ReadonlySet<string> {
  const { type = "", name = "" } = parseManifestPath(manifestPath) ?? {};
  const isMeant = (part: YamlPart) => {
    if (!part.lines.text.includes(name)) return false;
    const { packageName, blockName } = parseBlockResourceName(part.entries?.get(type)?.content ?? "");
    return packageName === SELF_PACKAGE_NAME && blockName === name;
  };
  const nodes = [...(text.includes(name) ? (manifests.nodesOf(text) ?? []) : [])];
  return new Set(nodes.filter(([, part]) => isMeant(part)).map(([id]) => id));
}
