import { type RefObject, useEffect, useState } from "react";
import { watchNearness } from "./watch-nearness";

/** Tells whether an element has come into sight since it is there, or so many pixels near to that. */
export function useWasSeen(element: RefObject<Element | null>, isFarOff: boolean, distance = 1000): boolean {
  const [wasSeen, setSeen] = useState(!isFarOff);
  if (!isFarOff && !wasSeen) setSeen(true);
  useEffect(
    () => (wasSeen ? undefined : watchNearness(element.current!, distance, () => setSeen(true))),
    [element, wasSeen, distance],
  );
  return wasSeen;
}
