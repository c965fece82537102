const durationMs = 400;

/**
 * Lets an element grow or shrink from a place on the screen into its own. It has its own place all the while, so nothing
 * waits for the end: in a window that nobody sees, there need be none.
 */
export function growFrom(element: HTMLElement, place: DOMRect | undefined): void {
  if (!place || matchMedia("(prefers-reduced-motion: reduce)").matches) return;
  const own = element.getBoundingClientRect();
  const from = {
    translate: `${place.left - own.left}px ${place.top - own.top}px`,
    width: `${place.width}px`,
    height: `${place.height}px`,
    zIndex: 1,
  };
  const to = { translate: "none", width: `${own.width}px`, height: `${own.height}px`, zIndex: 1 };
  element.animate([from, to], { duration: durationMs, easing: "ease" });
}
