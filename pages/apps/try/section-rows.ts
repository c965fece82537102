import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import type { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { isLinuxRunnable } from "#/pages/packages/platform";

export interface PackageSection {
  readonly key: string;
  /** Without one the section can't be folded. */
  readonly title?: string;
  readonly isOpen: boolean;
  readonly list: PackageList;
}

export type SectionRow = { readonly key: string } & (
  | { readonly kind: "title"; readonly title: string; readonly isOpen: boolean }
  | { readonly kind: "loading" | "none" }
  | { readonly kind: "package"; readonly found: PackageListItem }
);

/** The rows of sections below each other, without packages that the cloud can't run. Reads the lists' cells. */
export function sectionRows(sections: readonly PackageSection[]): readonly SectionRow[] {
  return sections.flatMap(({ key, title, isOpen, list: { packages } }): SectionRow[] => {
    const rows = [...packages.items.$.value.values()]
      .filter(({ platform }) => isLinuxRunnable(platform))
      .map((found) => packageRow(key, found));
    if (title === undefined) return rows;
    const head: SectionRow = { kind: "title", key, title, isOpen };
    if (!isOpen) return [head];
    if (rows.length > 0) return [head, ...rows];
    const state = packages.$.state$.value;
    if (state.kind === "failed") return [head];
    const isOver = state.kind === "ready" && !state.hasMore;
    return [head, { kind: isOver ? "none" : "loading", key: `${key} none` }];
  });
}

/** A package's row stays the same while the list grows, so that it isn't drawn again. Each list has items of its own. */
const packageRows = new WeakMap<PackageListItem, SectionRow>();

function packageRow(section: string, found: PackageListItem): SectionRow {
  const row: SectionRow = packageRows.get(found) ?? {
    kind: "package",
    key: `${section} ${found.name}`,
    found,
  };
  packageRows.set(found, row);
  return row;
}
