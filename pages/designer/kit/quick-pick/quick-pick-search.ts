import { textSearch } from "#/base/foreign-text/text-search";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";

/** Items below their heading. Those before the first heading have none. */
interface QuickPickSection {
  readonly heading?: QuickPickItem;
  readonly items: readonly QuickPickItem[];
}

/** What fits a search. A heading that fits itself keeps all items below it, and one without any goes. */
export function searchQuickPick(query: string, items: readonly QuickPickItem[]): readonly QuickPickSection[] {
  const sections: { heading?: QuickPickItem; items: QuickPickItem[] }[] = [{ items: [] }];
  for (const item of items) {
    if (item.type === "divider") sections.push({ heading: item, items: [] });
    else sections.at(-1)!.items.push(item);
  }
  if (!query.trim()) return sections;
  const hasText = textSearch(query);
  const fits = (item: QuickPickItem | undefined) =>
    [item?.label, item?.detail, item?.description].some(hasText);
  return sections
    .map((section) => (fits(section.heading) ? section : { ...section, items: section.items.filter(fits) }))
    .filter(({ items: left }) => left.length > 0);
}
