import { batch } from "#/base/cell";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { firstByKey } from "#/base/first-by-key";
import { groupBy } from "#/base/group-by";
import { dropMarker, mapPreserving } from "#/base/preserving";
import type {
  FlowInputReference,
  HandleInputFrom,
  HandleOutputFrom,
  NodeOutputReference,
} from "./handle-link";
import type { FlowLikeManifest } from "./manifest/manifest";
import type { NodeManifest } from "./manifest/node-manifest";

// Links are written at the end that they feed. Every edit starts from the lists as they stand in the file: what the
// designers show leaves out links that lead nowhere just now, and writing that back would lose them.

/** What a link feeds: an input of a node, an input of one of its slots, or an output of the flow itself. */
export interface LinkTarget {
  readonly nodeId?: string;
  readonly slotNodeId?: string;
  readonly handle: string;
}

/** What a link takes from: another node, or an input of the enclosing flow. */
export type LinkSource = NodeOutputReference | FlowInputReference;

export interface Link {
  readonly source: LinkSource;
  readonly target: LinkTarget;
}

/** Adds a link, unless it is there. */
export function connect(manifest: FlowLikeManifest, target: LinkTarget, source: LinkSource): void {
  replaceLinks(manifest, [], [{ source, target }]);
}

export function disconnectAll(manifest: FlowLikeManifest, removed: readonly Link[]): void {
  replaceLinks(manifest, removed, []);
}

/** Adds links in the place of others. Writes each list once: a node may have thousands of links. */
export function replaceLinks(
  manifest: FlowLikeManifest,
  removed: readonly Link[],
  added: readonly Link[],
): void {
  const placeOf = ({ target }: Link) => JSON.stringify([target.nodeId, target.slotNodeId]);
  const [leaving, coming] = [groupBy(removed, placeOf), groupBy(added, placeOf)];
  for (const place of new Set([...leaving.keys(), ...coming.keys()])) {
    const [old = [], fresh = []] = [leaving.get(place), coming.get(place)];
    editLinksAt(manifest, (old[0] ?? fresh[0]!).target, (links) =>
      withLinks(withoutLinks(links, old), fresh),
    );
  }
}

function withLinks(links: Links, added: readonly Link[]): Links {
  const known = firstByKey(links, ({ handle }) => handle);
  const edited = new Map(known);
  for (const { source, target } of added) {
    const link = edited.get(target.handle) ?? { handle: target.handle };
    if (!hasSource(link, source)) edited.set(target.handle, withSource(link, source));
  }
  const changed = mapPreserving(links, (link) =>
    known.get(link.handle) === link ? edited.get(link.handle)! : link,
  );
  const fresh = [...edited.values()].filter(({ handle }) => !known.has(handle));
  return fresh.length > 0 ? [...changed, ...fresh] : changed;
}

function withoutLinks(links: Links, removed: readonly Link[]): Links {
  const sources = groupBy(removed, ({ target }) => `h:${target.handle}`);
  return mapPreserving(links, (link) => {
    const leaving = sources.get(`h:${link.handle}`);
    if (!leaving) return link;
    const keys = new Set(leaving.map(({ source }) => keyOf(source)));
    return mapSources(link, (source) => (keys.has(keyOf(source)) ? dropMarker : source));
  });
}

/** Replaces the sources of all links of a flow; `dropMarker` takes one away. */
export function rewriteSources(
  manifest: FlowLikeManifest,
  rewrite: (source: LinkSource) => LinkSource | typeof dropMarker,
): void {
  editLinks(manifest, (links) => mapPreserving(links, (link) => mapSources(link, rewrite)));
}

/** Follows a node to its new id. */
export function rewriteNodeId(manifest: FlowLikeManifest, nodeId: string, newId: string): void {
  rewriteSources(manifest, (source) =>
    "node_id" in source && source.node_id === nodeId ? { ...source, node_id: newId } : source,
  );
}

/** Takes away the links that come from these nodes. */
export function removeLinksFrom(manifest: FlowLikeManifest, nodeIds: ReadonlySet<string>): void {
  rewriteSources(manifest, (source) =>
    "node_id" in source && nodeIds.has(source.node_id) ? dropMarker : source,
  );
}

/** Gives links from certain handles the new name of these, or takes them away where there is none. */
export function renameSources(
  manifest: FlowLikeManifest,
  isMeant: (source: LinkSource) => boolean,
  newName: string | undefined,
): void {
  rewriteSources(manifest, (source) => {
    if (!isMeant(source)) return source;
    if (newName === undefined) return dropMarker;
    return "node_id" in source ? { ...source, output_handle: newName } : { input_handle: newName };
  });
}

/** Gives the ends of links at certain places another handle. */
export function renameTargets(
  manifest: FlowLikeManifest,
  isMeant: (place: LinkPlace) => boolean,
  name: string,
  newName: string,
): void {
  editLinks(manifest, (links, place) =>
    isMeant(place)
      ? mapPreserving(links, (link) => (link.handle === name ? { ...link, handle: newName } : link))
      : links,
  );
}

/** Where a list of links stands. */
export type LinkPlace = Omit<LinkTarget, "handle">;

type Links = readonly HandleInputFrom[];
type EditLinks = (links: Links, place: LinkPlace) => Links;

/** Lets `edit` change every list of links in a manifest, and writes those that it has changed. */
function editLinks(manifest: FlowLikeManifest, edit: EditLinks): void {
  // Whoever shows the links would look through all of them for each node.
  batch(() => {
    for (const node of manifest.nodes.$.peek().values()) editLinksOfNode(node, edit);
    editOutputLinks(manifest, edit);
  });
}

/** The same for one place alone. */
function editLinksAt(manifest: FlowLikeManifest, place: LinkPlace, edit: EditLinks): void {
  const { nodeId, slotNodeId } = place;
  if (nodeId === undefined) return editOutputLinks(manifest, edit);
  const node = manifest.nodes.peek(nodeId);
  if (node) editLinksOfNode(node, (links, own) => (own.slotNodeId === slotNodeId ? edit(links, own) : links));
}

function editLinksOfNode(node: NodeManifest, edit: EditLinks): void {
  const { nodeId } = node;
  const { inputs_from } = node.$$;
  inputs_from.set(editList(inputs_from.peek(), { nodeId }, edit));
  if (node.nodeType !== "task" && node.nodeType !== "subflow") return;
  const { slots } = node.$$;
  slots.set(
    mapPreserving(slots.peek(), (slot) => {
      const links = editList(slot.inputs_from, { nodeId, slotNodeId: slot.slot_node_id }, edit);
      return links === slot.inputs_from ? slot : { ...slot, inputs_from: links };
    }),
  );
}

/** A flow of its own has no outputs. */
function editOutputLinks(manifest: FlowLikeManifest, edit: EditLinks): void {
  if (manifest.type === "flow") return;
  const { outputs_from } = manifest.$$;
  outputs_from.set(editList(outputs_from.peek(), {}, edit) as readonly HandleOutputFrom[] | undefined);
}

function editList(links: Links | undefined, place: LinkPlace, edit: EditLinks): Links | undefined {
  const edited = edit(links ?? emptyFrozenArray, place);
  return links || edited.length > 0 ? edited : undefined;
}

/** The link with other sources, or the same one when they stay. */
export function mapSources<Link extends HandleOutputFrom>(
  link: Link,
  map: (source: LinkSource) => LinkSource | typeof dropMarker,
): Link {
  const sources = [...(link.from_flow ?? []), ...(link.from_node ?? [])];
  const mapped = mapPreserving<LinkSource>(sources, map);
  if (mapped === sources) return link;
  // A source may have become one of the other kind.
  const from_flow = mapped.filter((source) => "input_handle" in source);
  const from_node = mapped.filter((source) => "node_id" in source);
  return {
    ...link,
    from_flow: link.from_flow || from_flow.length > 0 ? from_flow : undefined,
    from_node: link.from_node || from_node.length > 0 ? from_node : undefined,
  };
}

function keyOf(source: LinkSource): string {
  return JSON.stringify("node_id" in source ? [source.node_id, source.output_handle] : [source.input_handle]);
}

function isSameSource(a: LinkSource, b: LinkSource): boolean {
  return "node_id" in a
    ? "node_id" in b && a.node_id === b.node_id && a.output_handle === b.output_handle
    : !("node_id" in b) && a.input_handle === b.input_handle;
}

function hasSource(link: HandleOutputFrom, source: LinkSource): boolean {
  const own: readonly LinkSource[] = ("node_id" in source ? link.from_node : link.from_flow) ?? [];
  return own.some((other) => isSameSource(other, source));
}

function withSource(link: HandleInputFrom, source: LinkSource): HandleInputFrom {
  return "node_id" in source
    ? { ...link, from_node: [...(link.from_node ?? []), source] }
    : { ...link, from_flow: [...(link.from_flow ?? []), source] };
}
