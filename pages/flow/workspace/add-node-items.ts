/*
 * Turns the blocks of the open package and of the available ones into plain items that can be
 * shown and searched. `readAddNodeItems` first drops the blocks that can't be offered, then has
 * each remaining one read by `itemOf`, which passes its inputs and outputs through `handlesOf`.
 * Nothing is kept between calls, so an item shows the values of the moment it was read.
 */
import type { JsonSchema, OutputHandleDef } from "../model/handle-definition";
import type { PackageMeta } from "../model/package/package-meta";
import type { SharedBlockMeta } from "../model/package/shared-block";
import { widgetKindOf } from "../model/widget-kind";

interface AddNodeHandle {
  readonly name: string;
  readonly json_schema: JsonSchema | undefined;
  readonly description: string | undefined;
}

/** A block that people may add to a flow. */
export interface AddNodeItem {
  readonly id: string;
  readonly name: string;
  readonly path: string;
  readonly icon: string | undefined;
  readonly title: string | undefined;
  readonly description: string | undefined;
  /** English text for searching. */
  readonly detail: string;
  readonly inputHandles: readonly AddNodeHandle[];
  readonly outputHandles: readonly AddNodeHandle[];
}

export interface AddNodeItems {
  readonly ownBlocks: readonly AddNodeItem[];
  readonly packages: readonly {
    readonly packageName: string;
    readonly displayName: string;
    readonly detail: string;
    readonly blocks: readonly AddNodeItem[];
  }[];
}

/** All blocks that can be added. `withoutVariables` leaves out those that need an input which only code can make. */
export function readAddNodeItems(
  open: PackageMeta,
  available: ReadonlyMap<string, PackageMeta>,
  withoutVariables = false,
): AddNodeItems {
  // Private blocks are offered only for the package that is open. It is recognized as the same
  // object, so another `PackageMeta` of the same package would count as foreign and lose its
  // private blocks.
  const itemsOf = (packageMeta: PackageMeta) =>
    packageMeta
      .sharedBlocks()
      .filter((block) => packageMeta === open || !block.manifest.$.private.value)
      .filter((block) => !withoutVariables || !needsVariable(block))
      .map(itemOf);
  const packages = [...available.values()].map((packageMeta) => ({
    packageName: packageMeta.packageName,
    displayName: packageMeta.$.displayName.value ?? packageMeta.packageName,
    detail: packageMeta.$.detail.value,
    blocks: itemsOf(packageMeta),
  }));
  // Packages without a block left after filtering disappear, while `ownBlocks` is there even when
  // it is empty.
  return { ownBlocks: itemsOf(open), packages: packages.filter(({ blocks }) => blocks.length > 0) };
}

function itemOf(block: SharedBlockMeta): AddNodeItem {
  const { $ } = block;
  return {
    id: block.wsId,
    name: block.manifestName,
    path: block.manifestPath,
    icon: $.icon.value,
    title: $.title.value,
    description: $.description.value,
    detail: $.detail.value,
    inputHandles: handlesOf(block, $.inputHandleDefs.value),
    outputHandles: handlesOf(block, $.outputHandleDefs.value),
  };
}

function handlesOf(block: SharedBlockMeta, defs: readonly OutputHandleDef[] | undefined) {
  // Without definitions there is an empty list, so whoever reads an item needn't check for
  // `undefined`.
  return (block.translations.displayHandleDefs(defs) ?? []).map(({ handle, json_schema, description }) => ({
    name: handle,
    json_schema,
    description,
  }));
}

function needsVariable(block: SharedBlockMeta): boolean {
  const defs = block.$.inputHandleDefs.value ?? [];
  // One such input is enough to leave out the block, however many others it has. An input that may
  // be null doesn't count, as the node can do without a value there; where `nullable` isn't given,
  // the input counts as needed.
  return defs.some(({ json_schema, nullable }) => !nullable && widgetKindOf(json_schema) === "variable");
}
