type Side = "top" | "bottom" | "left" | "right";

/**
 * What an element carries to have a tooltip. A large flow has thousands of them, so that one view for all of them shows the
 * one that is wanted.
 */
export function tooltipProps(label: string | undefined, side: Side = "left") {
  return { "data-tooltip": label || undefined, "data-tooltip-side": side };
}

/** The tooltip at an element, or else at the nearest one around it. */
export function tooltipOf(element: Element) {
  const owner = element.closest<HTMLElement>("[data-tooltip]");
  const { tooltip: label, tooltipSide } = owner?.dataset ?? {};
  return owner && { owner, label, side: tooltipSide as Side };
}
