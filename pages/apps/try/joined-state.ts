import type { PagedListState } from "#/base/paged-list";

/** How lists stand that are shown as one: a failure first, then whatever still goes on. */
export function joinedState(states: readonly PagedListState[]): PagedListState {
  const [first] = ["failed", "loading", "loading-more"].flatMap(
    (kind) => states.find((state) => state.kind === kind) ?? [],
  );
  if (first) return first;
  const ready = states.filter((state) => state.kind === "ready");
  const error = ready.find((state) => state.error !== undefined)?.error;
  return { kind: "ready", hasMore: ready.some(({ hasMore }) => hasMore), error };
}
