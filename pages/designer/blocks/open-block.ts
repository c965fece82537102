import type { DesignerServices } from "#/pages/designer/core/designer-services";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";

/** The key of what people are told. */
type Notice = "designer.sourceHidden" | "blockDesigner.sourceNotFound";

/** Shows the designer of a block, or answers why it stays closed. */
export async function openBlockDesigner(
  { ide }: Pick<DesignerServices, "ide">,
  block: SharedBlockMeta,
): Promise<Notice | undefined> {
  if (hidesSource(block)) return "designer.sourceHidden";
  await ide.openResource(block.manifestPath);
  return undefined;
}

/** Shows the script of a task block, or answers why there is nothing to see. */
export async function openBlockSource(
  { ide, project }: Pick<DesignerServices, "ide" | "project">,
  block: SharedBlockMeta,
): Promise<Notice | undefined> {
  if (hidesSource(block)) return "designer.sourceHidden";
  const path = block.blockType === "task" ? block.$.entry.peek() : undefined;
  if (!path || !project.files.exists(path)) return "blockDesigner.sourceNotFound";
  await ide.openResource(path);
  return undefined;
}

/** What their own author has hidden, others can't look at. */
function hidesSource({ packageMeta }: SharedBlockMeta): boolean {
  return !packageMeta.writable && packageMeta.manifest.$.hide_source.peek() === true;
}
