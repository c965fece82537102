import type { FlowLike, SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { listedBlocks, usersOf } from "./blocks/listed-blocks";
import type { OpenIde } from "./open-ide";

type Manifest = FlowLike | SharedBlockMeta;

/**
 * What people were at before they opened the manifest that shows. Once that is forgotten, no list leads away from the
 * blocks of packages and from task blocks, so that it is a flow that uses them. Reads cells.
 */
export function wayBackFrom(shown: Manifest, { ide, project }: OpenIde): Manifest | undefined {
  // It has a way of its own, to the slot that it fills.
  if (shown.manifestType === "slotflow") return undefined;
  const former = ide.former$.value;
  if (former !== undefined) return project.workspace.findManifest(former);
  const listed = listedBlocks(project);
  if (shown.manifestType !== "task" && listed.some((block) => block === shown)) return undefined;
  return ("blockType" in shown ? usersOf(project, shown)[0] : undefined) ?? listed[0];
}
