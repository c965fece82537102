import type { Dispose } from "#/base/lifetime";

/** Calls back as soon as an element is in sight, or so many pixels from it, and when it has left. */
export function watchNearness(
  element: Element,
  distance: number,
  onNear: () => void,
  onFar?: () => void,
): Dispose {
  const look = (entries: readonly IntersectionObserverEntry[]) =>
    entries.at(-1)?.isIntersecting ? onNear() : onFar?.();
  const margin = `${distance}px`;
  // The page's frame cuts off whatever lies beyond it, however wide the margin. So a long list looks for itself.
  const root = element.closest("[data-start]");
  const observer = new IntersectionObserver(look, { root, rootMargin: margin, scrollMargin: margin });
  observer.observe(element);
  return () => observer.disconnect();
}
