import { type RefObject, useEffect, useState } from "react";

/** Tells whether an element has come into sight since it is there, or as near to that as `scrollMargin`. */
export function useWasSeen(
  element: RefObject<Element | null>,
  isFarOff: boolean,
  scrollMargin = "1000px",
): boolean {
  const [wasSeen, setSeen] = useState(!isFarOff);
  if (!isFarOff && !wasSeen) setSeen(true);
  useEffect(() => {
    if (wasSeen) return;
    const look = ([entry]: readonly IntersectionObserverEntry[]) => entry?.isIntersecting && setSeen(true);
    const observer = new IntersectionObserver(look, { scrollMargin });
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element, wasSeen, scrollMargin]);
  return wasSeen;
}
