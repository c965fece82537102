import { persistedCell } from "#/base/persisted-cell";

const defaultWidth = 270;
const minimumWidth = 200;
const maximumWidth = 500;
/** Who makes it narrower than this wants to be rid of it. */
const hideBelow = 120;

/** In pixels. */
export const sideNavWidth$ = persistedCell({
  key: "jol-side-nav-width",
  read: (text) => withinLimits(Number(text) || defaultWidth),
  write: String,
});

/**
 * Takes the width to which the user drags the side navigation. Answers whether anything is left of it; what is hidden comes
 * back as wide as it was before.
 */
export function resizeSideNav(width: number, before: number): boolean {
  const isLeft = width >= hideBelow;
  sideNavWidth$.set(withinLimits(isLeft ? width : before));
  return isLeft;
}

function withinLimits(width: number): number {
  return Math.min(Math.max(width, minimumWidth), maximumWidth);
}
