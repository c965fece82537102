/*
 * Turns the names of icons into the flat list of title rows and icon rows that a grid draws.
 */
import type { IconChoice } from "./icon-set";

export const iconsPerRow = 9;

export type IconRow =
  | { readonly kind: "title"; readonly key: string; readonly title: string }
  | { readonly kind: "icons"; readonly key: string; readonly names: readonly string[] };

/** What the picker's list shows: what was found, or else everything. */
export function iconGridRows({ names, categories }: IconChoice, found?: readonly string[]): IconRow[] {
  // An empty search result still counts as one: it gives no rows rather than the whole set.
  if (found) return cutIntoRows(found);
  if (categories.length === 0) return cutIntoRows(names);
  return categories.flatMap((category) => [
    { kind: "title", key: category.title, title: category.title },
    ...cutIntoRows(category.names, category.title),
  ]);
}

function cutIntoRows(names: readonly string[], title = ""): IconRow[] {
  // Ten names make two rows, of nine and of one; no names make none. The title keeps the keys of
  // different categories apart.
  return Array.from({ length: Math.ceil(names.length / iconsPerRow) }, (_, row) => ({
    kind: "icons",
    key: `${title} ${row}`,
    names: names.slice(row * iconsPerRow, (row + 1) * iconsPerRow),
  }));
}
