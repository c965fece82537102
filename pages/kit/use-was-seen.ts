import { type RefObject, useEffect, useLayoutEffect, useState } from "react";
import { drawInTurn } from "./draw-in-turn";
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

/** The same for what may come in sight of the reader, as pieces of a reply do: that is there before the page is painted. */
export function useWasSeenAtOnce(
  element: RefObject<Element | null>,
  isFarOff: boolean,
  distance?: number | false,
): boolean {
  const [isInSight, setInSight] = useState(false);
  const mustWait = distance === false;
  useLayoutEffect(() => {
    const { current: place } = element;
    if (place && !mustWait && liesInSight(place)) return drawInTurn(place, () => setInSight(true));
  }, [element, mustWait]);
  return useWasSeen(element, isFarOff && !isInSight, distance);
}

function liesInSight(element: Element): boolean {
  const { top, bottom } = element.getBoundingClientRect();
  return top < innerHeight && bottom > Math.max(0, top);
}
