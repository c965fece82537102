import { useCallback, useEffect, useRef } from "react";

/** Tells whether a view is still there, for work that may end after it has gone. */
export function useIsShown(): () => boolean {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);
  return useCallback(() => isShown.current, []);
}
