import { useEffect, useState } from "react";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { useDebouncedValue } from "../use-debounced-value";

export type QuickPickSearch = (query: string) => Promise<readonly QuickPickItem[] | undefined>;

/** What a search elsewhere finds once the user has stopped typing. What it found for another query never shows. */
export function useQuickPickSearch(query: string, search: QuickPickSearch | undefined) {
  const wanted = useDebouncedValue(query, 300);
  const [answer, setAnswer] = useState<{ query: string; items: readonly QuickPickItem[] }>();
  useEffect(() => {
    if (!wanted || !search) return;
    let isWanted = true;
    const take = (items: readonly QuickPickItem[] = []) => isWanted && setAnswer({ query: wanted, items });
    search(wanted).then(take, (error: unknown) => {
      console.warn("[quick pick] the search failed", error);
      take();
    });
    return () => {
      isWanted = false;
    };
  }, [wanted, search]);
  const isSearching = Boolean(query && search && query === wanted);
  const found = isSearching && answer?.query === query ? answer.items : undefined;
  return { found: found ?? [], isLoading: isSearching && !found };
}
