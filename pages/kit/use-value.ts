import { useCallback, useSyncExternalStore } from "react";
import type { Readable } from "#/base/cell";

/**
 * The current value of a cell; the view draws again when it changes. A view that needs a value of its own from several
 * cells passes `useMemo(() => derive(...), [...])`.
 */
export function useValue<T>(source: Readable<T>): T {
  const subscribe = useCallback((notify: () => void) => source.subscribe(notify), [source]);
  return useSyncExternalStore(subscribe, () => source.peek());
}
