import type { DesignerStore } from "../designer-store";
import type { XYPosition } from "../geometry";

const step = 20;

/** The places for copies, which move on together while one would exactly cover another node: only the last would be seen. */
export function besideOthers(
  { nodes, comments }: Pick<DesignerStore, "nodes" | "comments">,
  wanted: readonly XYPosition[],
): readonly XYPosition[] {
  const taken = [...nodes.$.peek().values(), ...comments.$.peek().values()].flatMap(
    ({ ui }) => ui.position$.peek() ?? [],
  );
  let places = wanted;
  const isTaken = ({ x, y }: XYPosition) =>
    taken.some((other) => Math.hypot(other.x - x, other.y - y) < step / 2);
  while (places.some(isTaken)) places = places.map(({ x, y }) => ({ x: x + step, y: y + step }));
  return places;
}
