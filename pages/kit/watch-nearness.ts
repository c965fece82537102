import type { Dispose } from "#/base/lifetime";

/** Calls back as soon as an element is in sight, or so many pixels from it. */
export function watchNearness(element: Element, distance: number, onNear: () => void): Dispose {
  const look = ([entry]: readonly IntersectionObserverEntry[]) => entry?.isIntersecting && onNear();
  const margin = `${distance}px`;
  // The page's frame cuts off whatever lies beyond it, however wide the margin. So a long list looks for itself.
  const root = element.closest("[data-start]");
  const observer = new IntersectionObserver(look, { root, rootMargin: margin, scrollMargin: margin });
  observer.observe(element);
  return () => observer.disconnect();
}
