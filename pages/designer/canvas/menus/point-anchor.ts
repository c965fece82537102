import type { XYPosition } from "#/pages/designer/core/geometry";

/** Lets a menu open beside a point of the window. */
export function pointAnchor({ x, y }: XYPosition): Pick<Element, "getBoundingClientRect"> {
  return { getBoundingClientRect: () => new DOMRect(x, y, 0, 0) };
}
