import { type RefObject, useEffect, useState } from "react";
import { watchNearness } from "./watch-nearness";

/** Tells whether an element has come into sight since it is there, or so many pixels near to that. Without any, it waits. */
export function useWasSeen(
  element: RefObject<Element | null>,
  isFarOff: boolean,
  distance: number | false = 1000,
): boolean {
  const [wasSeen, setSeen] = useState(!isFarOff);
  if (!isFarOff && !wasSeen) setSeen(true);
  useEffect(() => {
    if (wasSeen || distance === false) return;
    return watchNearness(element.current!, distance, () => setSeen(true));
  }, [element, wasSeen, distance]);
  return wasSeen;
}
