import { makePackageId } from "#/pages/flow/model/identifiers";
import type { AddNodeItem, AddNodeItems } from "#/pages/flow/workspace/add-node-items";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { buildRegistryBlockUri } from "#/pages/flow/workspace/registry-block-uri";
import { type ScriptKindName, scriptKinds } from "./new-script";
import type { QuickPickItem } from "./quick-pick-item";

/** The handle from which the menu was opened: what is added will be connected to it. */
export interface MenuHandle {
  readonly name: string;
  /** Inputs are on the left. */
  readonly side: "left" | "right";
}

interface MenuOptions {
  readonly items: AddNodeItems;
  readonly canAddSlot: boolean;
  /** The first two have one name in all languages, and are found by these words too. */
  readonly texts: Readonly<Record<"value" | "condition" | "slot" | "comment" | "ownBlocks", string>>;
  readonly handle?: MenuHandle;
}

/** These packages come before the user's own blocks, and the first of them without a heading. */
const firstPackages = ["shell", "llm", "array"];

/** All that can be added to a flow, in the order in which it is offered. */
export function buildAddNodeMenu({
  items,
  canAddSlot,
  texts,
  handle,
}: MenuOptions): readonly QuickPickItem[] {
  const blockOf = (block: AddNodeItem): QuickPickItem => ({
    type: "block",
    data: block.path,
    icon: block.icon,
    label: block.title || block.name,
    detail: block.detail,
    description: block.description,
    handles: handle && (handle.side === "left" ? block.outputHandles : block.inputHandles),
  });
  const withHeading = ({ displayName, detail, blocks }: AddNodeItems["packages"][number]) => [
    { type: "divider", label: displayName, detail } as const,
    ...blocks.map(blockOf),
  ];
  const [shell, ...first] = firstPackages.map((name) =>
    items.packages.find(({ packageName }) => packageName === name),
  );
  return [
    ...(Object.keys(scriptKinds) as ScriptKindName[]).map((name) => ({
      type: "scriptlet" as const,
      data: name,
      label: scriptKinds[name].title,
      icon: scriptKinds[name].icon,
      // A new script takes whatever it is connected to.
      handles: handle && [{ name: handle.name, json_schema: {} }],
    })),
    { type: "value", label: "Value", detail: texts.value, icon: ":zavik:value:" },
    { type: "condition", label: "Condition", detail: texts.condition, icon: ":carbon:child-node:" },
    ...(canAddSlot
      ? [{ type: "slot" as const, label: texts.slot, icon: ":qlementine-icons:empty-slot-16:" }]
      : []),
    { type: "comment", label: texts.comment, icon: ":codicon:note:" },
    ...(shell?.blocks ?? []).map(blockOf),
    ...first.flatMap((found) => (found ? withHeading(found) : [])),
    { type: "divider", label: texts.ownBlocks, detail: "Shared Blocks" },
    ...items.ownBlocks.map(blockOf),
    ...items.packages.filter(({ packageName }) => !firstPackages.includes(packageName)).flatMap(withHeading),
  ];
}

/** Blocks of the registry, but for those of packages that are installed: these are in the menu anyway. */
export function buildRegistryMenu(
  found: readonly PackageListItem[],
  installed: ReadonlySet<string>,
): readonly QuickPickItem[] {
  return found
    .filter(({ name }) => !installed.has(name))
    .flatMap(({ name, version, displayName, description, icon, blocks }): readonly QuickPickItem[] => [
      { type: "divider", label: displayName, detail: description },
      ...blocks.map((block) => ({
        type: "block" as const,
        data: buildRegistryBlockUri({
          packageId: makePackageId(name, version),
          blockType: block.type,
          blockName: block.name,
        }),
        icon: block.icon || icon,
        label: block.title || block.name,
        description: block.description,
      })),
    ]);
}
