import { textSearch } from "#/base/foreign-text/text-search";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";

/** Items below their heading. Those before the first heading have none. */
interface QuickPickSection {
  readonly heading?: QuickPickItem;
  readonly items: readonly QuickPickItem[];
}

/** What fits a search. A heading that fits itself keeps all items below it, and one without any goes. */
export function searchQuickPick(query: string, items: readonly QuickPickItem[]): readonly QuickPickSection[] {
  if (!query.trim()) return sectionsOf(items);
  const fits = fitting(query);
  return sectionsOf(items)
    .map((section) => (fits(section.heading) ? section : { ...section, items: section.items.filter(fits) }))
    .filter(({ items: left }) => left.length > 0);
}

/** What a search elsewhere has found. It finds whole packages, of which one mostly wants the block that one has named. */
export function orderFound(query: string, found: readonly QuickPickItem[]): readonly QuickPickSection[] {
  const fits = fitting(query);
  return sectionsOf(found).map((section) => ({
    ...section,
    items: [...new Set([...section.items.filter(fits), ...section.items])],
  }));
}

function sectionsOf(items: readonly QuickPickItem[]): readonly QuickPickSection[] {
  const sections: { heading?: QuickPickItem; items: QuickPickItem[] }[] = [{ items: [] }];
  for (const item of items) {
    if (item.type === "divider") sections.push({ heading: item, items: [] });
    else sections.at(-1)!.items.push(item);
  }
  return sections;
}

function fitting(query: string): (item: QuickPickItem | undefined) => boolean {
  const hasText = textSearch(query);
  return (item) => [item?.label, item?.detail, item?.description].some(hasText);
}
