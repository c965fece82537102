import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { drawInTurn } from "./draw-in-turn";

/** Has an element drawn when it is in sight, or so many pixels from it, and tells when it has left. */
export function watchNearness(
  element: Element,
  distance: number,
  onNear: () => void,
  onFar?: () => void,
): Dispose {
  let leaveTurn: Dispose = noop;
  const look = (entries: readonly IntersectionObserverEntry[]) => {
    // Whoever is past it before its turn has come needs nothing of it.
    leaveTurn();
    if (entries.at(-1)?.isIntersecting) leaveTurn = drawInTurn(element, onNear);
    else onFar?.();
  };
  const margin = `${distance}px`;
  // The page's frame cuts off whatever lies beyond it, however wide the margin. So a long list looks for itself.
  const root = element.closest("[data-start]");
  const observer = new IntersectionObserver(look, { root, rootMargin: margin, scrollMargin: margin });
  observer.observe(element);
  return () => {
    observer.disconnect();
    leaveTurn();
  };
}
