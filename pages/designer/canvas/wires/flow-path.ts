import { type GetBezierPathParams, getBezierPath } from "@xyflow/react";

/** The curve of a link, and its middle. */
export function flowPath(ends: GetBezierPathParams): {
  readonly path: string;
  readonly x: number;
  readonly y: number;
} {
  const { sourceY, targetY } = ends;
  // A line that is quite level has no height, and no browser paints that in two colours.
  const isLevel = Math.abs(sourceY - targetY) < 0.1;
  const [path, x, y] = getBezierPath({ ...ends, targetY: isLevel ? sourceY + 0.1 : targetY });
  return { path, x, y };
}
