import { type RefObject, useEffect, useState } from "react";

/**
 * The newest value for an element in sight or near it; others get it when one comes there. So what changes everywhere at
 * once, as the theme does, takes no longer the more there is.
 */
export function useWhenNear<Value>(element: RefObject<Element | null>, newest: Value): Value {
  const [known, setKnown] = useState(newest);
  useEffect(() => {
    if (known === newest) return;
    const look = ([entry]: readonly IntersectionObserverEntry[]) => entry?.isIntersecting && setKnown(newest);
    const observer = new IntersectionObserver(look, { scrollMargin: "1000px" });
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element, known, newest]);
  return known;
}
