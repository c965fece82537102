import type { Point } from "./size";

/** What the brush has marked in one go. */
export interface MaskStroke {
  /** Of the brush, in pixels of the screen. */
  readonly size: number;
  /** From 0 to 1 across and down the picture as it was shown. */
  readonly points: readonly Point[];
}

export interface Bounds extends Point {
  readonly width: number;
  readonly height: number;
}

/** Keeps the marks on what they mark when the picture is turned by so many quarters. */
export function turnStrokes(strokes: readonly MaskStroke[], quarters: number): readonly MaskStroke[] {
  const turn = pointTurns[toTurns(quarters)]!;
  return strokes.map(({ size, points }) => ({ size, points: points.map(turn) }));
}

const pointTurns: readonly ((point: Point) => Point)[] = [
  (point) => point,
  ({ x, y }) => ({ x: 1 - y, y: x }),
  ({ x, y }) => ({ x: 1 - x, y: 1 - y }),
  ({ x, y }) => ({ x: y, y: 1 - x }),
];

/** Quarters of a turn, clockwise, from 0 to 3. */
export function toTurns(quarters: number): number {
  return ((quarters % 4) + 4) % 4;
}

/** What the strokes span, without the width of the brush. */
export function boundsOf(strokes: readonly MaskStroke[]): Bounds | undefined {
  const points = strokes.flatMap((stroke) => stroke.points);
  if (points.length === 0) return undefined;
  const [left, right] = rangeOf(points.map(({ x }) => x));
  const [top, bottom] = rangeOf(points.map(({ y }) => y));
  return { x: left, y: top, width: right - left, height: bottom - top };
}

function rangeOf(values: readonly number[]): readonly [number, number] {
  return values.reduce<readonly [number, number]>(
    ([least, most], value) => [Math.min(least, value), Math.max(most, value)],
    [Infinity, -Infinity],
  );
}

/** Of the marks that an assistant is to see. */
export const highlight = "rgba(255, 38, 38, 0.55)";

/** Draws the strokes over a whole canvas, with brushes `scale` times as wide. */
export function drawStrokes(
  context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
  strokes: readonly MaskStroke[],
  colour: string,
  scale = 1,
): void {
  const { width, height } = context.canvas;
  context.lineCap = "round";
  context.lineJoin = "round";
  context.strokeStyle = colour;
  for (const { size, points } of strokes) {
    const [first] = points;
    if (!first) continue;
    context.lineWidth = size * scale;
    context.beginPath();
    context.moveTo(first.x * width, first.y * height);
    // A line without a length would leave no dot.
    const others = points.length > 1 ? points.slice(1) : [{ x: first.x + 0.0001, y: first.y + 0.0001 }];
    for (const { x, y } of others) context.lineTo(x * width, y * height);
    context.stroke();
  }
}
