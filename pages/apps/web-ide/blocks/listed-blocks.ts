import { shownLine } from "#/base/foreign-text/shown-line";
import { textSearch } from "#/base/foreign-text/text-search";
import { nameOrder } from "#/base/name-order";
import { nameOfCopy } from "#/pages/flow/model/manifest-name";
import type { FlowLike, SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";

type Workspace = Pick<OpenProject, "workspace">;

/** The subflow blocks of a project in the user's order. Reads cells. */
export function listedBlocks({ workspace }: Workspace): readonly SubflowBlockMeta[] {
  const { manifest, subflowBlocks } = workspace.packageMeta;
  const inOrder = nameOrder(manifest.$.ui.value?.blocks);
  return [...subflowBlocks.byName.values()].toSorted((a, b) => inOrder(a.manifestName, b.manifestName));
}

/** Those that have a text in their names, titles or descriptions. Reads cells. */
export function findBlocks(blocks: readonly SubflowBlockMeta[], text: string): readonly SubflowBlockMeta[] {
  if (!text.trim()) return blocks;
  const hasText = textSearch(text);
  return blocks.filter(({ manifestName, $ }) =>
    [manifestName, $.detail.value, $.title.value, $.description.value].some(hasText),
  );
}

/** Puts a block in another one's place. The others close up. */
export function moveBlock({ workspace }: Workspace, name: string, target: string): void {
  const names = listedBlocks({ workspace }).map(({ manifestName }) => manifestName);
  const place = names.indexOf(target);
  if (name === target || place === -1 || !names.includes(name)) return;
  const { ui } = workspace.packageMeta.manifest.$$;
  ui.set({ ...ui.peek(), blocks: names.filter((each) => each !== name).toSpliced(place, 0, name) });
}

/** Whatever else of the project has nodes of a block, and stops working without it. Reads cells. */
export function usersOf({ workspace }: Workspace, block: SharedBlockMeta): readonly FlowLike[] {
  return workspace.packageMeta
    .flowLikes()
    .filter(
      (flow) => flow !== block && [...flow.nodes.values()].some(({ $ }) => $.blockMeta.value === block),
    );
}

/** What people call a manifest, if they have named it. What fills a slot is called like the slot. Reads cells. */
export function titleOf(named: FlowLike | SharedBlockMeta): string | undefined {
  if (named.manifestType === "slotflow") return named.$.use.value?.slotNode.$.title.value;
  const { packageMeta, manifest } = named;
  const title = "title" in manifest.$ ? manifest.$.title.value : undefined;
  return shownLine(packageMeta.translations.display(title) ?? "") || undefined;
}

/** The same, with the name by which nodes know it. Reads cells. */
export function fullNameOf(named: FlowLike | SharedBlockMeta): string {
  const title = titleOf(named);
  return title ? `${title} (${named.manifestName})` : named.manifestName;
}

/** What the copy of a block is called. Task blocks and subflow blocks share their names. */
export function copyNameOf({ workspace }: Workspace, { manifestName }: SubflowBlockMeta): string {
  const { subflowBlocks, taskBlocks } = workspace.packageMeta;
  const isTaken = (name: string) => subflowBlocks.byName.has(name) || taskBlocks.byName.has(name);
  return nameOfCopy(manifestName, isTaken);
}
