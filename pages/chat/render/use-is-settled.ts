import { useEffect, useState } from "react";

const settlingMs = 650;

/** False for a moment after the view is new: what ends that quickly isn't worth a look. */
export function useIsSettled(): boolean {
  const [isSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setSettled, settlingMs, true);
    return () => clearTimeout(timer);
  }, []);
  return isSettled;
}
