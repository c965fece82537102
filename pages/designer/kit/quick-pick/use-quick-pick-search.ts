/*
 * Runs a search elsewhere for a query that has come to rest, and tells what it found, why it
 * failed or that it still runs.
 */
import { useEffect, useState } from "react";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { useDebouncedValue } from "../use-debounced-value";

/**
 * Should keep its identity between renders, since a new function cancels the wait for the old one
 * and searches again.
 */
export type QuickPickSearch = (query: string) => Promise<readonly QuickPickItem[] | undefined>;

interface Answer {
  readonly query: string;
  readonly items: readonly QuickPickItem[];
  /** Why nothing could be searched. */
  readonly failure?: unknown;
}

/** What a search elsewhere finds once the user has stopped typing. What it found for another query never shows. */
export function useQuickPickSearch(query: string, search: QuickPickSearch | undefined) {
  const wanted = useDebouncedValue(query, 300);
  const [answer, setAnswer] = useState<Answer>();
  useEffect(() => {
    if (!wanted || !search) return;
    // Belongs to this run of the effect. The cleanup clears it, so an answer that comes after a
    // newer search began is dropped.
    let isWanted = true;
    const take = (items: readonly QuickPickItem[] = [], failure?: unknown) =>
      isWanted && setAnswer({ query: wanted, items, failure });
    search(wanted).then(
      (items) => take(items),
      (error: unknown) => {
        console.warn("[quick pick] the search failed", error);
        take([], error);
      },
    );
    return () => {
      isWanted = false;
    };
  }, [wanted, search]);
  // False while the user still types, because query is then ahead of wanted. Neither an old answer
  // nor the loading mark shows in that time.
  const isSearching = Boolean(query && search && query === wanted);
  const news = isSearching && answer?.query === query ? answer : undefined;
  return { found: news?.items ?? [], failure: news?.failure, isLoading: isSearching && !news };
}
