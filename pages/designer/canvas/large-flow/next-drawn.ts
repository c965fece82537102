import type { XYPosition } from "#/pages/designer/core/geometry";

interface Placed {
  readonly id: string;
  readonly position: XYPosition;
}

/** So many nodes, with so many rows in all. */
interface Amount {
  readonly nodes: number;
  readonly rows: number;
}

interface DrawnOptions {
  readonly most: Amount;
  /** So much comes in one go, and as many nodes leave. */
  readonly step: Amount;
  readonly rowsIn: (id: string) => number;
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
  { most, step, rowsIn, center, needed }: DrawnOptions,
): ReadonlySet<string> {
  const distances = new Map(
    nodes.map(({ id, position: { x, y } }) => [
      id,
      needed.has(id) ? -1 : Math.hypot(x - center.x, y - center.y),
    ]),
  );
  const byDistance = [...distances.keys()].toSorted((a, b) => distances.get(a)! - distances.get(b)!);
  const nearest = new Set(firstWithin(most, byDistance, rowsIn));
  const missing = [...nearest].filter((id) => !drawn.has(id));
  const came = firstWithin(step, missing, rowsIn);
  const went = new Set([...drawn].filter((id) => !nearest.has(id)).slice(0, step.nodes));
  if (came.length + went.size === 0) return drawn;
  return new Set([...[...drawn].filter((id) => !went.has(id)), ...came]);
}

/** One at least, however many rows it has. */
function firstWithin(
  most: Amount,
  ids: readonly string[],
  rowsIn: DrawnOptions["rowsIn"],
): readonly string[] {
  const first: string[] = [];
  let rows = 0;
  for (const id of ids.slice(0, most.nodes)) {
    rows += rowsIn(id);
    if (rows > most.rows && first.length > 0) break;
    first.push(id);
  }
  return first;
}
