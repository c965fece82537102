import {
  manifestPath as manifestPathOf,
  parseBlockResourceName,
  parseManifestPath,
  SELF_PACKAGE_NAME,
  slotflowNameOf,
} from "../../../model/identifiers";
import { contentOf, likeness } from "./likeness";
import type { Namespace } from "./namespaces";
import type { ProjectReader } from "./project-reader";
import { type Mention, rewriteManifest } from "./rewrite-manifest";
import type { Renames, Sides } from "./settle-names";
import { textIn, withoutEntries } from "./without-entries";
import type { YamlPart } from "./yaml-part";
import { unlessBroken } from "./yaml-values";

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
  if (texts.every((text) => text === texts[0])) return [];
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

export function handles(list: HandleList, reader: ProjectReader): Omit<Namespace<YamlPart>, "rename"> {
  // Values and cases are what people have written. What a script takes is known to it by name.
  const holdsContent = ["values", "cases"].includes(list.keys.at(-1)!);
  return {
    read: (files) => readList(files, list, reader),
    // Nobody gives a handle such a name.
    isGiven: (name) => !/^(?:input|output|value|case|default)\d*$/.test(name),
    content: ({ lines }) => contentOf(lines.text, "handle"),
    likeness: (gone, come) => likeness(gone.lines.text, come.lines.text, "handle"),
    isOne: (ours, theirs) => !holdsContent || ours.says(theirs),
  };
}

/** The handles of a list by name, without its groups. */
export function readList(
  files: Texts,
  { manifestPath, nodeId, keys }: HandleList,
  reader: ProjectReader,
): ReadonlyMap<string, YamlPart> {
  const text = files.get(manifestPath);
  const entries = unlessBroken(() => {
    if (text === undefined) return undefined;
    let part = nodeId === undefined ? reader.manifest(text) : reader.nodesOf(text)?.get(nodeId);
    const isThere = nodeId === undefined || part?.lines.text.includes(`${keys.at(-1)}:`);
    for (const key of isThere ? keys : [""]) part = part?.entries?.get(key);
    return part?.entries;
  });
  return new Map([...(entries ?? [])].filter(([name]) => !name.startsWith("[")));
}

/** Gives handles other names, which all links to them and from them follow. */
export function renameHandles(
  files: Files,
  names: ReadonlyMap<HandleList, Renames>,
  reader: ProjectReader,
): void {
  for (const { path, text, ofNodes, ofWhole } of usesOf(files, [...names.keys()], reader)) {
    const rewrite = ({ place, value, beside, ofNode }: Mention) => {
      const [key, parent, whole] = [place.at(-1), place.at(-2), place.join(".")];
      const nameIn = (lists: readonly HandleList[] = [], isMeant: (list: HandleList) => boolean) => {
        const found = lists.find((list) => names.get(list)!.has(value) && isMeant(list));
        return found && names.get(found)!.get(value);
      };
      return (
        nameIn(
          ofWhole,
          (list) =>
            whole === `${list.keys.join(".")}.handle` ||
            (isInput(list) && parent === "from_flow") ||
            (isOutput(list) && whole === "outputs_from.handle"),
        ) ??
        nameIn(
          ofNodes.get(ofNode("node_id") ?? ""),
          (list) =>
            (list.nodeId !== undefined && place.slice(1).join(".") === `${list.keys.join(".")}.handle`) ||
            (isInput(list) && (whole === "nodes.inputs_from.handle" || parent === "expressions")),
        ) ??
        (key === "output_handle" ? nameIn(ofNodes.get(beside("node_id") ?? ""), isOutput) : undefined)
      );
    };
    const terms = [...ofNodes.keys(), ...ofWhole.flatMap((list) => [...names.get(list)!.keys()])];
    files.set(path, rewriteManifest(text, terms, rewrite));
  }
}

/** Takes away the links from handles that are gone: what waits for them would never run. */
export function removeLinksFrom(
  files: Files,
  gone: ReadonlyMap<HandleList, ReadonlySet<string>>,
  reader: ProjectReader,
): void {
  for (const { path, text, ofNodes, ofWhole } of usesOf(files, [...gone.keys()], reader)) {
    const isGone = (entry: YamlPart, own: string) => {
      const holds = (field: string) => (list: HandleList) => gone.get(list)!.has(textIn(entry, field));
      if (own === "from_flow") return ofWhole.filter(isInput).some(holds("input_handle"));
      const lists = own === "from_node" ? ofNodes.get(textIn(entry, "node_id")) : undefined;
      return lists?.filter(isOutput).some(holds("output_handle")) ?? false;
    };
    const manifest = unlessBroken(() => reader.manifest(text));
    const terms = [...gone.values()].flatMap((names) => [...names]);
    const changed = manifest && withoutEntries(manifest, terms, isGone);
    if (changed !== manifest) files.set(path, changed!.lines.text);
  }
}

const isInput = ({ ends }: HandleList): boolean => ends.includes("input");
const isOutput = ({ ends }: HandleList): boolean => ends.includes("output");

/** A manifest in which links may name handles of some lists. */
interface Use {
  readonly path: string;
  readonly text: string;
  /** By the ids of the nodes that have these handles there. */
  readonly ofNodes: Lists;
  /** Those that are the ends of this very manifest. */
  readonly ofWhole: readonly HandleList[];
}

type Lists = ReadonlyMap<string, readonly HandleList[]>;

/** All files are looked through once, however many lists there are. */
function usesOf(files: Texts, lists: readonly HandleList[], reader: ProjectReader): readonly Use[] {
  const ownLists = groupLists(lists, ({ manifestPath }) => manifestPath);
  const blocks = groupLists(
    lists.filter(({ nodeId }) => nodeId === undefined),
    ({ manifestPath }) => blockAt(manifestPath),
  );
  const fillings = fillingsOf(files, lists, reader);
  return [...files].flatMap(([path, text]) => {
    if (!/\.zv\.ya?ml$/.test(path)) return [];
    const own = ownLists.get(path) ?? [];
    const ofNodes = new Map(groupLists(own, ({ nodeId }) => nodeId));
    for (const [id, block] of blocks.size > 0 ? blocksIn(text, reader) : []) {
      const found = blocks.get(block);
      if (found) ofNodes.set(id, [...(ofNodes.get(id) ?? []), ...found]);
    }
    const ofWhole = [...own.filter(({ nodeId }) => nodeId === undefined), ...(fillings.get(path) ?? [])];
    return ofNodes.size + ofWhole.length > 0 ? { path, text, ofNodes, ofWhole } : [];
  });
}

/** The handles of slots by the slotflows that fill them, wherever their blocks are used: there they are the ends. */
function fillingsOf(files: Texts, lists: readonly HandleList[], reader: ProjectReader): Lists {
  const slots = groupLists(
    lists.filter(({ nodeId, keys }) => nodeId !== undefined && keys[0] === "slot"),
    ({ manifestPath, nodeId }) => `${blockAt(manifestPath)} ${nodeId}`,
  );
  const fillings = new Map<string, readonly HandleList[]>();
  if (slots.size === 0) return fillings;
  const { packageDir = "" } = parseManifestPath(lists[0]!.manifestPath) ?? {};
  for (const text of files.values()) {
    if (!text.includes("slotflow")) continue;
    for (const [id, block] of blocksIn(text, reader)) {
      const node = reader.nodesOf(text)!.get(id)!;
      for (const [slotId, slot] of unlessBroken(() => node.entries?.get("slots")?.entries) ?? []) {
        const found = slots.get(`${block} ${slotId}`);
        const path = manifestPathOf(packageDir, "slotflow", slotflowNameOf(textIn(slot, "slotflow")));
        if (found) fillings.set(path, found);
      }
    }
  }
  return fillings;
}

/** What tells a shared block from the others of its package. */
function blockAt(manifestPath: string): string {
  const { type = "", name = "" } = parseManifestPath(manifestPath) ?? {};
  return `${type} ${name}`;
}

/** The shared blocks of this package that nodes run, by the ids of these. */
function blocksIn(text: string, reader: ProjectReader): readonly (readonly [id: string, block: string])[] {
  return [...(reader.nodesOf(text) ?? [])].flatMap(([id, part]) =>
    ["task", "subflow"].flatMap((type) => {
      const reference = textIn(part, type);
      const { packageName, blockName } = parseBlockResourceName(reference);
      return reference && packageName === SELF_PACKAGE_NAME ? [[id, `${type} ${blockName}`] as const] : [];
    }),
  );
}

/** Without those for which there is no key. */
function groupLists(lists: readonly HandleList[], keyOf: (list: HandleList) => string | undefined): Lists {
  const groups = new Map<string, HandleList[]>();
  for (const list of lists) {
    const key = keyOf(list);
    if (key === undefined) continue;
    const group = groups.get(key);
    if (group) group.push(list);
    else groups.set(key, [list]);
  }
  return groups;
}
