import { type RefObject, useLayoutEffect, useState } from "react";

/** Whether an element has less room than it needs, in pixels. Known before the first painting. */
export function useIsNarrower(element: RefObject<HTMLElement | null>, needed: number): boolean {
  const [isNarrower, setNarrower] = useState(false);
  useLayoutEffect(() => {
    const shown = element.current!;
    const measure = () => setNarrower(shown.clientWidth < needed);
    measure();
    const watcher = new ResizeObserver(measure);
    watcher.observe(shown);
    return () => watcher.disconnect();
  }, [element, needed]);
  return isNarrower;
}
