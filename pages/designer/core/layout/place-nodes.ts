import type { HandleGroup, InputHandleDef } from "#/pages/flow/model/handle-definition";
import { widgetKindOf } from "#/pages/flow/model/widget-kind";
import { areaAround, type Dimensions, type XYPosition } from "../geometry";
import { mostValueRows, valueRows } from "../value-rows";

const usual: Dimensions = { width: 450, height: 600 };
const gap = 150;
const endDistance = 1000;
/** Nothing stands between them yet, and people want to see both. */
const firstEndDistance = 550;
/** The first node stands between them. */
const endDistanceOfOne = 2 * firstEndDistance;
const endHeight = 200;
/** As high as an end turns out to be, with some room below it. */
const heightOfEnd = (rows: number) => 100 + 24 * rows;

/** Something on the canvas; what was never drawn counts as of the usual size. */
interface PlacedNode {
  readonly position: XYPosition;
  readonly measured: Dimensions | undefined;
}

/** Places for new nodes, in a row to the right of those that stand. */
export function placesBeside(placed: readonly PlacedNode[], count: number): readonly XYPosition[] {
  const area = areaAround(placed.map(({ position, measured = usual }) => ({ ...position, ...measured })));
  const x = area.x + area.width + (area.width > usual.height ? gap : 0);
  const y = area.y + Math.max(0, area.height - usual.height);
  return Array.from({ length: count }, (_, index) => ({ x: x + index * (usual.width + gap), y }));
}

/** The wanted place for a new node, or the next one below it where others lie. */
export function freePlace({ x, y }: XYPosition, placed: readonly PlacedNode[]): XYPosition {
  const room = { width: 450, height: 200, below: 40 };
  for (const { position, measured = usual } of placed.toSorted((a, b) => a.position.y - b.position.y)) {
    const isAside = position.x >= x + room.width || position.x + measured.width <= x;
    const [top, bottom] = [position.y, position.y + measured.height];
    if (!isAside && top < y + room.height && bottom > y) y = bottom + room.below;
  }
  return { x, y };
}

/**
 * Both ends of a flow, above its nodes, which one with many rows would cover. One that has been placed stays, and leaves
 * its room to the other.
 */
export function placesOfEnds(
  nodes: readonly XYPosition[],
  stored: readonly (XYPosition | undefined)[],
  rows = 0,
): readonly XYPosition[] {
  const height = nodes.length > 0 ? Math.max(endHeight, heightOfEnd(rows)) : endHeight;
  let { x, y } = areaAround(nodes);
  y -= height;
  return stored.map((position) => {
    // An end that nobody has placed may have been stored at -1, -1.
    if (position && !(position.x === -1 && position.y === -1)) return position;
    const place = { x, y };
    x += nodes.length > 0 ? endDistance : firstEndDistance;
    return place;
  });
}

/**
 * Where the first node of a flow stands: between its ends, as long as nobody has moved these. The last one makes room, or
 * has done so for a node that is gone.
 */
export function placeBetweenEnds(
  first: XYPosition | undefined,
  last: XYPosition | undefined,
): { readonly node: XYPosition; readonly last: XYPosition } | undefined {
  if (!first || !last || last.y !== first.y) return undefined;
  if (![firstEndDistance, endDistanceOfOne].includes(last.x - first.x)) return undefined;
  return {
    node: { x: first.x + firstEndDistance, y: first.y },
    last: { x: first.x + endDistanceOfOne, y: last.y },
  };
}

/** So many rows inputs take, with all that stands below them. */
export function rowsOf(inputs: readonly (InputHandleDef | HandleGroup)[] = []): number {
  return inputs.reduce((rows, input) => {
    const { json_schema: schema, value } = input as InputHandleDef;
    const below = widgetKindOf(schema) === "text" ? textRows(value) : valueRows(schema, value, mostValueRows);
    return rows + 1 + below;
  }, 0);
}

/** The field of a long text grows with it up to this height. */
const highestText = 13;

/** A line of it holds about thirty Chinese letters, and takes two thirds of a row. */
function textRows(text: unknown): number {
  const lines = typeof text === "string" ? text.split("\n", 2 * highestText) : [""];
  const drawn = lines.reduce((count, { length }) => count + 1 + Math.floor(length / 30), 0);
  return Math.min(highestText, Math.ceil((drawn * 2) / 3));
}
