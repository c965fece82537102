import { type RefObject, useEffect, useState } from "react";
import { watchNearness } from "./watch-nearness";

/**
 * The newest value for an element in sight or near it; others get it when one comes there. So what changes everywhere at
 * once, as the theme does, takes no longer the more there is.
 */
export function useWhenNear<Value>(element: RefObject<Element | null>, newest: Value): Value {
  const [known, setKnown] = useState(newest);
  useEffect(
    () => (known === newest ? undefined : watchNearness(element.current!, 1000, () => setKnown(newest))),
    [element, known, newest],
  );
  return known;
}
