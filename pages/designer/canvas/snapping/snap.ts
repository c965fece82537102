import type { Dimensions, XYPosition } from "#/pages/designer/core/geometry";

export type Box = XYPosition & Dimensions;

/** Where a dragged node comes to stand, and the lines along which it then lies. */
export interface Snap {
  readonly position: XYPosition;
  /** The height of the horizontal line. */
  readonly horizontal?: number;
  /** How far right the vertical line is. */
  readonly vertical?: number;
}

/** How close an edge has to come, on the canvas. */
const reach = 8;

/** Draws a node to the nearest edge of another, along and across. The first of equally near ones counts. */
export function snapTo(dragged: Box, others: Iterable<Box>): Snap {
  const { width, height } = dragged;
  let [vertical, horizontal]: (Line | undefined)[] = [];
  for (const { x, y, ...size } of others) {
    const [right, bottom] = [x + size.width, y + size.height];
    vertical = nearest(dragged.x, vertical, [
      [x, x],
      [right - width, right],
      [right, right],
      [x - width, x],
    ]);
    horizontal = nearest(dragged.y, horizontal, [
      [y, y],
      [y - height, y],
      [bottom - height, bottom],
      [bottom, bottom],
    ]);
  }
  return {
    position: { x: vertical?.start ?? dragged.x, y: horizontal?.start ?? dragged.y },
    ...(vertical && { vertical: vertical.at }),
    ...(horizontal && { horizontal: horizontal.at }),
  };
}

interface Line {
  /** Where the node begins when it lies along the line. */
  readonly start: number;
  readonly at: number;
}

function nearest(
  from: number,
  best: Line | undefined,
  lines: readonly (readonly [start: number, at: number])[],
): Line | undefined {
  let distance = best ? Math.abs(from - best.start) : reach;
  for (const [start, at] of lines) {
    if (Math.abs(from - start) >= distance) continue;
    distance = Math.abs(from - start);
    best = { start, at };
  }
  return best;
}
