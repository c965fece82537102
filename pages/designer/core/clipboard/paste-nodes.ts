import { shownLine } from "#/base/foreign-text/shown-line";
import { isRecord } from "#/base/is-record";
import { posixPath, staysInside } from "#/base/posix-path";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import { SELF_PACKAGE_NAME } from "#/pages/flow/model/identifiers";
import type { NodeData } from "#/pages/flow/model/manifest/manifest";
import { renumberedTitle } from "#/pages/flow/model/node-ids";
import { withOwnTexts } from "#/pages/flow/model/translations/copy-translation";
import type { NewScripts } from "#/pages/flow/workspace/files/new-scripts";
import { addDependencies } from "#/pages/flow/workspace/package-dependencies";
import { createComments } from "../comments/comment-nodes";
import type { AnyNodeStore, DesignerStore } from "../designer-store";
import { addInSteps } from "../edits/add-in-steps";
import { withEntry } from "../edits/duplicate-nodes";
import { areaAround, type XYPosition } from "../geometry";
import { besideOthers, squareOf } from "../layout/beside-others";
import type { CopiedNode, CopiedNodes } from "./copied-nodes";
import { nameOf } from "./copy-nodes";

const scriptExtensions = [".py", ".js", ".ts", ".txt"];

/** Registries take anything else for another package, or for a file from anywhere. */
const plainVersion = /^\d+(?:\.\d+){0,2}(?:[-+][\w.+-]+)?$/;

/** The question whether a package may come along has to show the very name that is then written down. */
const isPlainName = (name: string) => shownLine(name) === name;

/** The packages that the open one would have to use for these nodes, with their versions. */
export function newDependencies(
  designer: DesignerStore,
  copied: CopiedNodes,
): Readonly<Record<string, string>> {
  const { packageMeta } = designer.flow;
  const known = packageMeta.manifest.$.dependencies.peek() ?? {};
  // A project without a name is no package that others could use.
  const present = [SELF_PACKAGE_NAME, nameOf(packageMeta), ...Object.keys(known)];
  const needed = copied.nodes.flatMap(({ packageName, packageVersion = "" }) =>
    packageName &&
    isPlainName(packageName) &&
    plainVersion.test(packageVersion) &&
    !present.includes(packageName)
      ? [[packageName, packageVersion] as const]
      : [],
  );
  return Object.fromEntries(needed);
}

/**
 * Adds nodes that have been copied here or elsewhere, with their corner at a point, and selects them. Ask first whether
 * `newDependencies` are welcome.
 */
export async function pasteNodes(
  designer: DesignerStore,
  copied: CopiedNodes,
  point: XYPosition,
): Promise<void> {
  const { flow, layout, nodes } = designer;
  if (!designer.editable) return;
  const entries = withOwnTexts(copied.nodes, flow.translations.tables, copied.texts ?? {}).filter(
    ({ type }) => type !== "slot" || flow.manifestType === "subflow",
  );
  const known = entries.flatMap(({ ui }) => ui.rfNode?.position ?? []);
  const positions = areInSight(known) ? known : [];
  const corner = areaAround(positions);
  const placeOf = ({ ui }: CopiedNode, index: number): XYPosition => {
    const position = positions.length > 0 ? ui.rfNode?.position : undefined;
    return position
      ? { x: position.x - corner.x + point.x, y: position.y - corner.y + point.y }
      : { x: point.x + index * 20, y: point.y + index * 20 };
  };
  const places = besideOthers(designer, entries.map(placeOf));
  const placed = entries.map((entry, index) => ({
    ...entry,
    ui: { ...entry.ui, rfNode: { position: places[index]! } },
  }));

  const isNode = ({ type }: CopiedNode) => type !== "comment";
  const ids = new Map(
    placed.filter(isNode).map(({ nodeId }) => [nodeId, flow.nodeIds.next(nodeId)] as const),
  );
  const scripts = designer.services.project.editor.newScripts(flow);
  const nodeOf = (entry: CopiedNode): NodeData => {
    const { id, number } = ids.get(entry.nodeId)!;
    layout.remember("nodes", id, entry.ui);
    const { title } = entry.data!;
    return {
      ...ownData(designer, entry, scripts),
      ...(typeof title === "string" && { title: renumberedTitle(title, number) }),
      inputs_from: ownLinks(entry, ids),
      node_id: id,
    };
  };
  const comments: AnyNodeStore[] = [];
  await addInSteps(
    placed,
    ({ data, ui }) => data ?? { ...ui },
    (some) => {
      flow.upsertNodes(some.filter(isNode).map(nodeOf));
      const looks = some.filter((entry) => !isNode(entry)).map(({ ui }) => ui);
      comments.push(...createComments(designer, looks));
      addDependencies(flow.packageMeta, newDependencies(designer, copied));
    },
  );
  designer.goOnWith([...comments, ...[...ids.values()].flatMap(({ id }) => nodes.peek(id) ?? [])]);
}

/** Tells whether one would find all of some nodes: whoever has passed them on may have hidden one beneath another, or far off. */
function areInSight(positions: readonly XYPosition[]): boolean {
  const { width, height } = areaAround(positions);
  const isOneOnAnother = new Set(positions.map(squareOf)).size < positions.length;
  return !isOneOnAnother && Math.max(width, height) < 5000 + 1000 * positions.length;
}

/** The manifest's part of an entry, as it can stand in this flow. */
function ownData(
  { flow }: DesignerStore,
  entry: CopiedNode,
  scripts: NewScripts,
): Readonly<Record<string, unknown>> {
  const { packageName } = entry;
  const isFromElsewhere = packageName !== undefined && packageName !== nameOf(flow.packageMeta);
  const referTo = (reference: unknown) =>
    isFromElsewhere && typeof reference === "string"
      ? reference.replace(/^(?:self::)?(?=[^:]*$)/, `${packageName}::`)
      : reference;
  const { task, subflow, ...data } = entry.data!;
  if (subflow !== undefined) return { ...data, subflow: referTo(subflow) };
  if (!isRecord(task)) return task === undefined ? data : { ...data, task: referTo(task) };

  const { render, ...inline } = task;
  const options = fieldsOf(fieldsOf(task.executor).options);
  const extension = posixPath.extname(textOf(options.entry) ?? "");
  const script =
    scriptExtensions.includes(extension) && scripts.write(extension, entry.scriptletSource ?? "");
  // What draws the node must lie in the project: an address could bring any code.
  const isOwnFile = typeof render === "string" && !/^[a-z][\w+.-]*:|^\//i.test(render);
  const kept = isOwnFile && staysInside(render, flow.manifestDir) ? { ...inline, render } : inline;
  return { ...data, task: script ? withEntry(kept, script) : kept };
}

/** Links between nodes that come together lead to their new ids. */
function ownLinks(
  { data }: CopiedNode,
  ids: ReadonlyMap<string, { readonly id: string }>,
): readonly unknown[] | undefined {
  if (data?.inputs_from === undefined) return undefined;
  return listOf(data.inputs_from).map((link) => {
    const { from_flow: _fromFlow, from_node, ...rest } = fieldsOf(link);
    const sources = listOf(from_node).flatMap((source) => {
      const id = ids.get(fieldsOf(source).node_id as string)?.id;
      return id ? [{ ...fieldsOf(source), node_id: id }] : [];
    });
    return sources.length > 0 ? { ...rest, from_node: sources } : rest;
  });
}
