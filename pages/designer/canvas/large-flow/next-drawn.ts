import type { XYPosition } from "#/pages/designer/core/geometry";

interface Placed {
  readonly id: string;
  readonly position: XYPosition;
}

interface DrawnOptions {
  readonly most: number;
  /** So many come in one go, and as many leave. */
  readonly stepLength: number;
  readonly center: XYPosition;
  /** Those that are drawn wherever they are. */
  readonly needed: ReadonlySet<string>;
}

/**
 * Which nodes of a very large flow are drawn next, of those that are now: one step towards the `most` that are nearest to
 * a point. Answers the same set when it's there.
 */
export function nextDrawn(
  nodes: readonly Placed[],
  drawn: ReadonlySet<string>,
  { most, stepLength, center, needed }: DrawnOptions,
): ReadonlySet<string> {
  const distances = new Map(
    nodes.map(({ id, position: { x, y } }) => [
      id,
      needed.has(id) ? -1 : Math.hypot(x - center.x, y - center.y),
    ]),
  );
  const nearest = new Set(
    [...distances.keys()].toSorted((a, b) => distances.get(a)! - distances.get(b)!).slice(0, most),
  );
  const came = [...nearest].filter((id) => !drawn.has(id)).slice(0, stepLength);
  const went = new Set([...drawn].filter((id) => !nearest.has(id)).slice(0, stepLength));
  if (came.length + went.size === 0) return drawn;
  return new Set([...[...drawn].filter((id) => !went.has(id)), ...came]);
}
