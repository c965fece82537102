import { nameKeeper } from "#/base/free-name";
import { isPathInside, posixPath } from "#/base/posix-path";
import { dropMarker } from "#/base/preserving";
import type { OutputHandleDef } from "../handle-definition";
import { findHandle } from "../handle-defs";
import type { HandleInputFrom, NodeOutputReference } from "../handle-link";
import { type LinkTarget, replaceLinks, rewriteSources } from "../links";
import { outputDef } from "../manifest/handle-formats";
import { createManifest } from "../manifest/manifest";
import type { NodeMeta } from "./node-meta";
import type { FlowLike } from "./shared-block";

/** A link from one node to another. */
interface NodeLink {
  readonly source: NodeOutputReference;
  readonly target: LinkTarget & { readonly nodeId: string };
}

interface CrossingLink extends NodeLink {
  /** The end of the new block through which the link goes from now on. */
  readonly end: OutputHandleDef;
}

export interface SubflowConversion {
  /** The manifest of the new block: the chosen nodes, with an input or output for each link that is cut. */
  readonly text: string;
  /** Scripts of the chosen nodes, with their paths from the new block's folder. Copy them before `replaceNodes`. */
  readonly scripts: readonly { readonly from: string; readonly to: string }[];
  /** Puts one node of the new block in the place of the chosen ones, and answers its id. */
  readonly replaceNodes: (blockResourceName: string) => string;
}

/**
 * Plans how some nodes of a flow become a subflow block of their own. Nothing changes yet. The block shows the previews of
 * those in `previews` as its own. Fails where the block would be too long to be opened.
 */
export function planSubflowConversion(
  flow: FlowLike,
  nodeIds: readonly string[],
  previews: readonly string[] = [],
): SubflowConversion {
  const chosen = new Set(nodeIds);
  const links = [...flow.nodes.$.peek().values()].flatMap(linksTo);
  const entering = withEnds(
    links.filter(({ source, target }) => !chosen.has(source.node_id) && chosen.has(target.nodeId)),
    "input",
    ({ source }) => outputDefOf(flow.nodes.peek(source.node_id), source.output_handle),
  );
  const leaving = withEnds(
    links.filter(({ source, target }) => chosen.has(source.node_id) && !chosen.has(target.nodeId)),
    "output",
    ({ target }) => inputDefOf(flow.nodes.peek(target.nodeId), target),
  );
  const nodes = nodeIds.flatMap((id) => flow.nodes.peek(id) ?? []);
  // Many links may share one long type, which each end of the block has to itself.
  flow.manifest.checkRoom([...entering, ...leaving].map(({ end }) => end));
  return {
    text: writeSubflow(
      nodes,
      entering,
      leaving,
      previews.filter((id) => chosen.has(id)),
    ),
    scripts: nodes.flatMap(({ $ }) => {
      const from = $.scriptPath.peek();
      return from && isPathInside(from, flow.manifestDir)
        ? [{ from, to: posixPath.relative(flow.manifestDir, from) }]
        : [];
    }),
    replaceNodes(blockResourceName) {
      const { id } = flow.nodeIds.next(blockResourceName.replace(/^.*::/s, ""));
      flow.upsertNodes([{ node_id: id, subflow: blockResourceName }]);
      replaceLinks(flow.manifest, leaving, [
        ...entering.map(({ source, end }) => ({ source, target: { nodeId: id, handle: end.handle } })),
        ...leaving.map(({ target, end }) => ({ source: { node_id: id, output_handle: end.handle }, target })),
      ]);
      flow.removeNodes(nodeIds);
      return id;
    },
  };
}

function writeSubflow(
  nodes: readonly NodeMeta[],
  entering: readonly CrossingLink[],
  leaving: readonly CrossingLink[],
  previews: readonly string[],
): string {
  const subflow = createManifest("subflow", "", "", true);
  const ends = (links: readonly CrossingLink[]) =>
    links.length > 0 ? links.map(({ end }) => end) : undefined;
  subflow.$$.inputs_def.set(ends(entering));
  subflow.$$.outputs_def.set(ends(leaving));
  subflow.adoptNodes(nodes.map(({ manifest }) => manifest));
  replaceLinks(subflow, entering, [
    ...entering.map(({ target, end }) => ({ source: { input_handle: end.handle }, target })),
    ...leaving.map(({ source, end }) => ({ source, target: { handle: end.handle } })),
  ]);
  const ids = new Set(nodes.map(({ nodeId }) => nodeId));
  rewriteSources(subflow, (source) =>
    "node_id" in source && !ids.has(source.node_id) ? dropMarker : source,
  );
  if (previews.length > 0) subflow.$$.forward_previews.set(previews);
  const text = subflow.takeText() ?? "";
  subflow.dispose();
  return text;
}

function linksTo(node: NodeMeta): readonly NodeLink[] {
  const { nodeId } = node;
  const linksOf = (links: readonly HandleInputFrom[] | undefined, slotNodeId?: string) =>
    (links ?? []).flatMap(({ handle, from_node }) =>
      (from_node ?? []).map((source) => ({ source, target: { nodeId, slotNodeId, handle } })),
    );
  const slots = node.$.slotProviders.peek() ?? [];
  return [
    ...linksOf(node.$.handleInputsFrom.peek()),
    ...slots.flatMap((slot) => linksOf(slot.inputs_from, slot.slot_node_id)),
  ];
}

/** Gives each link an end of its own, named after the handle at its far side where that name is free. */
function withEnds(
  links: readonly NodeLink[],
  base: "input" | "output",
  defOf: (link: NodeLink) => OutputHandleDef | undefined,
): readonly CrossingLink[] {
  const keepApart = nameKeeper(base);
  return links.flatMap((link) => {
    const def = defOf(link);
    return def ? { ...link, end: { ...def, handle: keepApart(def.handle) } } : [];
  });
}

function outputDefOf(node: NodeMeta | undefined, handle: string): OutputHandleDef | undefined {
  const def = findHandle(node?.$.allOutputHandleDefs.peek(), handle);
  return def && withExecutor(def, node);
}

function inputDefOf(node: NodeMeta | undefined, target: LinkTarget): OutputHandleDef | undefined {
  const slot = node?.$.slotProviders.peek()?.find((own) => own.slot_node_id === target.slotNodeId);
  const defs = target.slotNodeId === undefined ? node?.$.allInputHandleDefs.peek() : slot?.inputs_def;
  const def = findHandle(defs, target.handle);
  return def && (slot ? outputDef.read(def) : withExecutor(def, node));
}

/** A variable keeps the language that made it. */
function withExecutor(from: OutputHandleDef, node: NodeMeta | undefined): OutputHandleDef {
  const def = outputDef.read(from)!;
  const block = node?.$.blockMeta.peek();
  if (def.executor_name || (block?.blockType !== "task" && block?.blockType !== "scriptlet")) return def;
  const name = block.manifest.$.executor.peek()?.name;
  return name === "nodejs" || name === "python" ? { ...def, executor_name: name } : def;
}
