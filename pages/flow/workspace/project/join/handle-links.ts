/*
 * Makes links follow when handles get other names or disappear. Both exported functions ask usesOf
 * for the manifests in which handles of the given lists may be named, and then change these one by
 * one in the map of files they were given. A list reaches a manifest in three ways: it stands
 * there itself, a node there runs the shared block that has it, or the manifest is a slotflow that
 * fills the slot.
 */
import { groupBy } from "#/base/group-by";
import {
  manifestPath as manifestPathOf,
  parseManifestPath,
  slotflowNameOf,
} from "../../../model/identifiers";
import type { HandleList } from "./handles";
import type { ProjectReader } from "./project-reader";
import { ownBlockOf } from "./rename-things";
import { type Mention, rewriteManifest } from "./rewrite-manifest";
import type { Renames } from "./settle-names";
import { textIn, withoutEntries } from "./without-entries";
import type { YamlPart } from "./yaml-part";
import { unlessBroken } from "./yaml-values";

type Files = Map<string, string>;
type Texts = ReadonlyMap<string, string>;

/** Gives handles other names, which all links to them and from them follow. */
export function renameHandles(
  files: Files,
  names: ReadonlyMap<HandleList, Renames>,
  reader: ProjectReader,
): void {
  // The uses are a finished array with each path once, so setting files within the loop neither
  // disturbs it nor makes a later text stale.
  for (const { path, text, ofNodes, ofWhole } of usesOf(files, [...names.keys()], reader)) {
    const rewrite = ({ place, value, beside, ofNode }: Mention) => {
      const [key, parent, whole] = [place.at(-1), place.at(-2), place.join(".")];
      const listsOf = (nodeId = "") => ofNodes.get(nodeId) ?? [];
      // Inputs and outputs are told apart by where the name stands, since a manifest may have an
      // input and an output of the same name.
      const isOwn = (list: HandleList) =>
        whole === `${list.keys.join(".")}.handle` ||
        (isInput(list) && parent === "from_flow") ||
        (isOutput(list) && whole === "outputs_from.handle");
      const isOfNode = (list: HandleList) =>
        (list.nodeId !== undefined && whole === `nodes.${list.keys.join(".")}.handle`) ||
        (isInput(list) && (whole === "nodes.inputs_from.handle" || parent === "expressions"));
      // An output_handle belongs to the node named beside it, not to the one it stands in: where
      // pour draws from cups, count is looked up among the lists of cups.
      const meant = [
        ...ofWhole.filter(isOwn),
        ...listsOf(ofNode("node_id")).filter(isOfNode),
        ...(key === "output_handle" ? listsOf(beside("node_id")).filter(isOutput) : []),
      ];
      return meant.map((list) => names.get(list)!.get(value)).find((name) => name !== undefined);
    };
    // Handles of nodes are found by way of a node_id, so the ids are the terms for them. The ends
    // of a manifest have no id to go by, so their old names are.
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
    // An entry of from_flow is judged by the inputs of the manifest, one of from_node by the
    // outputs of the node it names. Where that node has none of the lists, the entry stays.
    const isGone = (entry: YamlPart, own: string) => {
      const holds = (field: string) => (list: HandleList) => gone.get(list)!.has(textIn(entry, field));
      if (own === "from_flow") return ofWhole.filter(isInput).some(holds("input_handle"));
      const lists = own === "from_node" ? ofNodes.get(textIn(entry, "node_id")) : undefined;
      return lists?.filter(isOutput).some(holds("output_handle")) ?? false;
    };
    const manifest = unlessBroken(() => reader.manifest(text));
    const terms = [...gone.values()].flatMap((names) => [...names]);
    const changed = manifest && withoutEntries(manifest, terms, isGone);
    // The same object coming back means that nothing was taken away, and the file keeps its text.
    if (changed && changed !== manifest) files.set(path, changed.lines.text);
  }
}

/**
 * The values of a node have both ends, so they pass here and in isOutput.
 */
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

/**
 * Keyed by node id in a use, but by the path of the slotflow in fillingsOf.
 */
type Lists = ReadonlyMap<string, readonly HandleList[]>;

/** All files are looked through once, however many lists there are. */
function usesOf(files: Texts, lists: readonly HandleList[], reader: ProjectReader): readonly Use[] {
  const ownLists = groupBy(lists, ({ manifestPath }) => manifestPath);
  const blocks = groupBy(
    lists.filter(({ nodeId }) => nodeId === undefined),
    ({ manifestPath }) => blockAt(manifestPath),
  );
  const fillings = fillingsOf(files, lists, reader);
  return [...files].flatMap(([path, text]) => {
    if (!/\.zv\.ya?ml$/.test(path)) return [];
    const own = ownLists.get(path) ?? [];
    const ofNodes = new Map(groupBy(own, ({ nodeId }) => nodeId));
    // With a list of tasks/pour/task.zv.yaml the key is "task pour", and a node that says
    // self::pour gets that list in addition to its own. Without lists of shared blocks no manifest
    // has to be read for this.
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
  // The slot sip in the task pour has the key "task pour sip", which is put together again below
  // from the block a node runs and the id of its slot.
  const slots = groupBy(
    lists.filter(({ nodeId, keys }) => nodeId !== undefined && keys[0] === "slot"),
    ({ manifestPath, nodeId }) => `${blockAt(manifestPath)} ${nodeId}`,
  );
  const fillings = new Map<string, readonly HandleList[]>();
  if (slots.size === 0) return fillings;
  // Takes the package of the first list for all of them. There is a first one, as slots isn't
  // empty.
  const { packageDir = "" } = parseManifestPath(lists[0]!.manifestPath) ?? {};
  for (const text of files.values()) {
    if (!text.includes("slotflow")) continue;
    for (const [id, block] of blocksIn(text, reader)) {
      // The id comes from the nodes of this same text, so both lookups find something.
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
  // The type is part of it, since a task and a subflow may share a name.
  return `${type} ${name}`;
}

/** The shared blocks of this package that nodes run, by the ids of these. */
function blocksIn(text: string, reader: ProjectReader): readonly (readonly [id: string, block: string])[] {
  return [...(reader.nodesOf(text) ?? [])].flatMap(([id, part]) =>
    ["task", "subflow"].flatMap((type) => {
      const name = ownBlockOf(textIn(part, type));
      return name ? [[id, `${type} ${name}`] as const] : [];
    }),
  );
}
