import { useEffect, useState } from "react";

const settlingMs = 650;

/** False for a moment after the view is new, unless it tells of the past: what ends that quickly isn't worth a look. */
export function useIsSettled(isPast = false): boolean {
  const [isSettled, setSettled] = useState(isPast);
  useEffect(() => {
    const timer = setTimeout(setSettled, settlingMs, true);
    return () => clearTimeout(timer);
  }, []);
  return isSettled;
}
