import { useEffect, useState } from "react";

const settlingMs = 650;

/** False for a moment after the view or `state` is new: what passes that quickly isn't worth a look. */
export function useIsSettled(state?: unknown): boolean {
  const [settled, setSettled] = useState<{ readonly state: unknown }>();
  useEffect(() => {
    const timer = setTimeout(() => setSettled({ state }), settlingMs);
    return () => clearTimeout(timer);
  }, [state]);
  return settled !== undefined && settled.state === state;
}
