import { groupBy } from "#/base/group-by";
import type { AnyNodeStore, DesignerStore } from "../designer-store";
import type { XYPosition } from "../geometry";

const step = 20;
/** Nobody pastes so often, but a flow from elsewhere may have a node at each of these places. */
const mostMoves = 200;

/** The places for copies, which move on together while one would exactly cover another node: only the last would be seen. */
export function besideOthers(
  { nodes, comments }: DesignerStore,
  wanted: readonly XYPosition[],
): readonly XYPosition[] {
  const taken = [...nodes.$.peek().values(), ...comments.$.peek().values()].flatMap(
    ({ ui }) => ui.position$.peek() ?? [],
  );
  // A node covers another only from the same square or one beside it: a thousand needn't look at all others.
  const squares = groupBy(taken, squareOf);
  const isTaken = ({ x, y }: XYPosition) =>
    around.some(([dx, dy]) =>
      squares
        .get(squareOf({ x: x + dx, y: y + dy }))
        ?.some((other) => Math.hypot(other.x - x, other.y - y) < step / 2),
    );
  let places = wanted;
  for (let moves = 0; moves < mostMoves && places.some(isTaken); moves++) {
    places = places.map(({ x, y }) => ({ x: x + step, y: y + step }));
  }
  return places;
}

/** Copies stand so far to the right of what they copy, and below it. */
const copyDistance = 50;

/** The places for copies of some nodes or comments. */
export function placesOfCopies(
  designer: DesignerStore,
  originals: readonly AnyNodeStore[],
): readonly XYPosition[] {
  const wanted = originals.map(({ ui }) => {
    const { x, y } = ui.position$.peek() ?? { x: 0, y: 0 };
    return { x: x + copyDistance, y: y + copyDistance };
  });
  return besideOthers(designer, wanted);
}

const around = [-step, 0, step].flatMap((dx) => [-step, 0, step].map((dy) => [dx, dy] as const));

export const squareOf = ({ x, y }: XYPosition): string => `${Math.floor(x / step)} ${Math.floor(y / step)}`;
